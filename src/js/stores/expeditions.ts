import type { Almacen } from '@tillora/common/entorno'
import type {
  LineaPedidoDisponible,
  OrdenCarga,
  Transportista,
  Vehiculo,
} from '@tillora/common/sales/expedicion'
import type { Cliente } from '@tillora/common/sujetos'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { defineStore } from 'pinia'

export const noExpeditionFilters = () => ({
  Cliente: null as Cliente | null,
  Pedido: null as LineaPedidoDisponible | null,
  Articulo: null as Articulo | null,
  Matricula: null as Vehiculo | null,
  Orden: null as OrdenCarga | null,
  Almacen: null as Almacen | null,
  Transportista: null as Transportista | null,
  Nacionalidad: '',
})

export type ExpeditionFilters = ReturnType<typeof noExpeditionFilters>

/** What the expedition list remembers between visits and restarts. */
export const useExpeditionsStore = defineStore('expeditions', {
  state: () => ({
    /** The day of the list, as ISO text. */
    dateFilterExpedition: null as string | null,
    /** Else the day gives way to the next. */
    isDateChosen: false,
    filtersExpedition: noExpeditionFilters(),
    itemAcordeonOpen: null as number | null,
  }),
  persist: true,
})
