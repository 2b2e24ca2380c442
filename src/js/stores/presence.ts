/*
 * Keeps the selected worker across restarts, null until one is chosen.
 */
import type { Trabajador } from '@tillora/common/sujetos'
import { defineStore } from 'pinia'

export const usePresenceStore = defineStore('presence', {
  state: () => ({ selectedWorker: null as Trabajador | null }),
  persist: true,
})
