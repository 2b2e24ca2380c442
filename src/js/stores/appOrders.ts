import type {
  FiltrosPedidoVenta,
  LineaPedidoVenta,
  PedidosDeCliente,
  PedidoVenta,
} from '@tillora/common/sales/pedidoVenta'
import type { Cliente } from '@tillora/common/sujetos'
import { defineStore } from 'pinia'

/** What the sales-order screens hand to one another. */
export const useAppOrdersStore = defineStore('appOrders', {
  state: () => ({
    newOrder: [] as PedidoVenta[],
    dataClient: null as Cliente | null,
    actualOrder: null as PedidoVenta | null,
    /** Differs each time an order is taken in hand: unsaved ones have no `Id` to tell them apart. */
    workKey: 0,
    /** What has been changed on the device outside the lines. It outlasts a refresh from the ERP. */
    orderChanges: {} as Partial<PedidoVenta>,
    /** The order as the ERP had it when it was last read. */
    orderFromErp: null as PedidoVenta | null,
    /** The order as it was sent and saved, when more was entered meanwhile: how it goes on is still to be read. */
    savedOrder: null as PedidoVenta | null,
    /** The order as it was when editing began. */
    initStateOrder: null as PedidoVenta | null,
    salesOrderLine: null as LineaPedidoVenta | null,
    /** The lines of a mixed pallet, until the pallet is saved. */
    mixedOrderLines: null as LineaPedidoVenta[] | null,
    /** The mixed pallet's number, 0 until it has one. */
    mixedPalletNumber: 0,
    /** Saved lines of the mixed pallet that are to be deleted in the ERP when it is saved. */
    deletedMixedLines: [] as LineaPedidoVenta[],
    estadoPedidoCopiado: false,
    estadoLineaCopiada: false,
    estadoLineaEditada: false,
    estadoLineaMixtaEdit: false,
    salesOrderListByday: null as PedidosDeCliente[] | null,
    filters: null as FiltrosPedidoVenta | null,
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
      this.dataClient = null
      this.newOrder = []
      this.takeOrder(null)
    },
    /** Nothing of the order before it stays. */
    takeOrder(pedido: PedidoVenta | null) {
      this.actualOrder = pedido
      this.orderFromErp = pedido?.Id ? pedido : null
      this.savedOrder = null
      this.workKey = Math.random()
      this.orderChanges = {}
      this.initStateOrder = null
      this.dropMixedPallet()
    },
    changeOrder(changes: Partial<PedidoVenta>) {
      if (!this.actualOrder) return
      this.actualOrder = { ...this.actualOrder, ...changes }
      this.orderChanges = { ...this.orderChanges, ...changes }
    },
    changeLines(change: (lineas: LineaPedidoVenta[]) => LineaPedidoVenta[]) {
      const pedido = this.actualOrder
      if (pedido) this.actualOrder = { ...pedido, lineasPedidoVenta: change(pedido.lineasPedidoVenta) }
    },
    dropMixedPallet() {
      this.mixedOrderLines = null
      this.mixedPalletNumber = 0
      this.deletedMixedLines = []
    },
    addNewOrder(pedido: PedidoVenta) {
      this.newOrder.push(pedido)
    },
    updateOrder({ Posicion, Pedido }: { Posicion: number; Pedido: PedidoVenta }) {
      this.newOrder[Posicion] = Pedido
    },
  },
  // A season's orders would fill the storage, and the order in hand would no longer be kept.
  persist: { omit: ['salesOrderListByday'] },
})
