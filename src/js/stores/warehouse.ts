import type { ExistenciaAMover } from '@tillora/common/warehouse/acumulado'
import { defineStore } from 'pinia'

/** The stock on the stock-movement page, which empties it when it is left. */
export const useWarehouseStore = defineStore('warehouse', {
  state: () => ({
    listaExistenciasMovMerc: [] as ExistenciaAMover[],
    /** What was ticked when the destination was asked for. */
    listaExistenciasSeleccionadasMovMerc: [] as ExistenciaAMover[],
  }),
})
