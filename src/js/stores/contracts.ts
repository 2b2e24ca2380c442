import { defineStore } from 'pinia'

/** The marks of the last synchronisation of purchase contracts. */
export const useContractsStore = defineStore('contracts', {
  state: () => ({ lastSyncMasterData: '', lastSyncEntities: '' }),
  persist: true,
})
