import type { ConId, Entidad } from '@tillora/common/entidad'
import { defineStore } from 'pinia'

/** The put-away and picking lists in hand. */
export const useCommercialisationStore = defineStore('commercialisation', {
  state: () => ({
    locationList: null as ConId | null,
    pickingList: null as ConId | null,
    locationSelected: null as Entidad | null,
    locationsArticlesSelected: null as ConId[] | null,
    /** True asks the put-away screen to reload; `ResetFrmLocationSales` asks the picking screen. */
    ResetFrmLocation: false,
    ResetFrmLocationSales: false,
    filterText: '',
  }),
  persist: true,
})
