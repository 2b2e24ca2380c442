import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type {
  ExistenciasUbicacionParaRecoleccion,
  LineaUbicada,
  ListaUbicada,
  PickingList,
} from '@tillora/common/warehouse/listas'
import { defineStore } from 'pinia'

/** The put-away and picking lists in hand. Nothing of them survives a restart: they may be longer than web storage. */
export const useCommercialisationStore = defineStore('commercialisation', {
  state: () => ({
    locationList: null as ListaUbicada | null,
    pickingList: null as PickingList | null,
    locationSelected: null as Ubicacion | null,
    locationsArticlesSelected: null as LineaUbicada[] | ExistenciasUbicacionParaRecoleccion[] | null,
    /** Up from a write until the put-away list has been reloaded; `ResetFrmLocationSales` is the picking list's. */
    ResetFrmLocation: false,
    ResetFrmLocationSales: false,
    filterText: '',
    /** The list's filter, while it would hide what a scan has brought up on the page above. */
    filterAside: '',
  }),
  persist: { pick: [] },
})
