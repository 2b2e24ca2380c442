import type { ConId, Entidad } from '@tillora/common/entidad'
import type { Almacen } from '@tillora/common/entorno'
import type { Cliente } from '@tillora/common/sujetos'
import { defineStore } from 'pinia'

/** What the expedition list remembers between visits and restarts. */
export const useExpeditionsStore = defineStore('expeditions', {
  state: () => ({
    /** A date when just chosen, ISO text once it has been through storage. */
    dateFilterExpedition: null as Date | string | null,
    filtersExpedition: {
      Cliente: null as Cliente | null,
      Pedido: null as ConId | null,
      Articulo: null as Entidad | null,
      Matricula: null as string | null,
      Orden: null as ConId | null,
      Almacen: null as Almacen | null,
      Transportista: null as Entidad | null,
      Nacionalidad: '',
    },
    itemAcordeonOpen: null as number | null,
  }),
  persist: true,
})
