import type { LineaPedidoVenta, PedidoVenta } from '@tillora/common/traceability/pedido'
import type { Cliente } from '@tillora/common/sujetos'
import { defineStore } from 'pinia'

/** What the sales-order screens hand to one another. */
export const useAppOrdersStore = defineStore('appOrders', {
  state: () => ({
    newOrder: [] as PedidoVenta[],
    dataClient: null as Cliente | null,
    actualOrder: null as PedidoVenta | null,
    /** The order as it was when editing began. */
    initStateOrder: null as PedidoVenta | null,
    salesOrderLine: null as LineaPedidoVenta | null,
    /** The lines of a mixed pallet, until the pallet is saved. */
    mixedOrderLines: null as LineaPedidoVenta[] | null,
    estadoPedidoCopiado: false,
    estadoLineaCopiada: false,
    estadoLineaEditada: false,
    estadoLineaMixtaEdit: false,
    salesOrderListByday: null as PedidoVenta[] | null,
    filters: null as Record<string, unknown> | null,
  }),
  getters: {
    getDataClient: ({ dataClient }) => dataClient ?? null,
    getActualOrder: ({ actualOrder }) => actualOrder ?? null,
    getInitStateOrder: ({ initStateOrder }) => initStateOrder ?? null,
    getSalesOrderLine: ({ salesOrderLine }) => salesOrderLine ?? null,
    getSalesOrderListByday: ({ salesOrderListByday }) => salesOrderListByday ?? null,
  },
  actions: {
    /** Drops the order in hand; the search and its results stay. */
    resetValuesApp() {
      this.estadoPedidoCopiado = this.estadoLineaCopiada = false
      this.dataClient = this.actualOrder = this.mixedOrderLines = this.initStateOrder = null
      this.newOrder = []
    },
    addNewOrder(pedido: PedidoVenta) {
      this.newOrder.push(pedido)
    },
    updateOrder({ Posicion, Pedido }: { Posicion: number; Pedido: PedidoVenta }) {
      this.newOrder[Posicion] = Pedido
    },
  },
  persist: true,
})
