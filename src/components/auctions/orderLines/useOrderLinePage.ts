import type { ListinVenta } from '@tillora/common/sales/subasta'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { onScopeDispose } from 'vue'
import { usePage } from '@/js/common/pageStack'
import { AUCTION_PATHS } from '../auctionPaths'

/** Prices in hundredths. */
export interface OrderLinePageProps {
  currentListin?: ListinVenta
  listOpenListin?: ListinVenta[]
}

/** The ways out of the two order-line pages. Only the first one taken counts. */
export function useOrderLinePage({ currentListin, listOpenListin }: OrderLinePageProps) {
  const { stack } = usePage()
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  async function returnTo(path: string, props: Record<string, unknown>) {
    if (isLeft) return
    isLeft = true
    await stack.returnTo(path, props).catch(() => (isLeft = false))
  }

  return {
    /** Where a new line is written. */
    subject: `lineaPedidoVenta:new:${currentListin?.Id}` as const,
    /** The listing's page saves it, tied to the line. */
    backToListin: (LineaPedidoVenta: LineaPedidoVenta | null = currentListin?.LineaPedidoVenta ?? null) =>
      returnTo(AUCTION_PATHS.listin, {
        listOpenListing: listOpenListin,
        editableListing: currentListin && { ...currentListin, LineaPedidoVenta },
        saveOrderLinea: true,
      }),
    backToOrderLines: () => returnTo(AUCTION_PATHS.orderLines, { currentListin, listOpenListin }),
    openNewOrderLine: () => stack.open(AUCTION_PATHS.newOrderLine, { currentListin, listOpenListin }),
  }
}
