import type { ConId } from '@tillora/common/entidad'
import { defineStore } from 'pinia'

export const useProductionStore = defineStore('production', {
  state: () => ({
    selectedAccessDevice: null as ConId | null,
    /** The last count of boxes per worker. */
    boxCountList: null as object[] | null,
  }),
  persist: true,
})
