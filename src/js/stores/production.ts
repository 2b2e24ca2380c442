import type { DispositivoAcceso } from '@tillora/common/production/presencia'
import { defineStore } from 'pinia'

export const useProductionStore = defineStore('production', {
  state: () => ({
    selectedAccessDevice: null as DispositivoAcceso | null,
    /** The last count of boxes per worker. */
    boxCountList: null as object[] | null,
  }),
  persist: true,
})
