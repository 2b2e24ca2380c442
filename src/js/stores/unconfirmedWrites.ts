import { defineStore } from 'pinia'

/** The writes that went out and got no verdict, by key. Stored, since the app may be closed before the reply. */
export const useUnconfirmedWritesStore = defineStore('unconfirmedWrites', {
  state: () => ({ notes: {} as Record<string, { what?: string; sent?: unknown }> }),
  persist: true,
})
