import { defineStore } from 'pinia'

export type Download = 'configuration' | 'masterData' | 'entities'

/** The marks of the last synchronisation of purchase contracts. */
export const useContractsStore = defineStore('contracts', {
  state: () => ({
    lastSyncMasterData: '',
    lastSyncEntities: '',
    /** What has not come since the sign-in. */
    missing: ['configuration', 'masterData', 'entities'] as Download[],
  }),
  actions: {
    hasCome(download: Download) {
      this.missing = this.missing.filter(each => each !== download)
    },
  },
  persist: true,
})
