import type { ListinVenta, ListinVentaLineaCustom } from '@tillora/common/sales/subasta'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type { ErpSteps } from '@/composables/useErpCall'
import type { Look } from '@/js/common/erp/runTap'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callFetchChangeStatusSalesListing,
  callFetchStatusOfOrderedGoods,
  callGetSalesListingValidation,
} from '@/js/services/auctions/listings'
import { entorno } from '@/js/stores/entorno'
import { findVentas, hasToCheckAuthorized } from '../auctionLookups'
import { isVentaUsable } from '../rules/bloqueos'
import { addedBultos, bultosThatFit, numberOf, withBultos } from '../rules/lineas'
import type { Head } from '../rules/listin'

/** Dismissing the question counts as no, but only its Cancel button runs `onCancel`. */
export type Ask = (title: string, text: string, onCancel?: () => void) => Promise<boolean>

const UNSEEN = { preloader: false } as const

/** An order belongs to its customer, so the listing is not tied to it. */
export const tellOtherBuyer = ({ PedidoVenta }: Partial<LineaPedidoVenta>) =>
  BkNotification.Failure(
    t('alhondiga.auctions.info.otherBuyer', { pedido: PedidoVenta ? numberOf(PedidoVenta) : '' }),
  )

/** Undefined when the ERP does not say. */
export async function isVentaStillUsable(steps: ErpSteps) {
  const venta = entorno()?.Venta
  if (!venta) return false
  const found = await steps.read(() => findVentas(venta.NumeroVenta), UNSEEN)
  return found && isVentaUsable(found.find(({ Id }) => Id === venta.Id))
}

/** `Tag` is the listing that has these values already. */
export function findEqualListin(steps: ErpSteps, { Article, Price, Client, Cut }: Head) {
  const { CentroSubasta, Venta, Vendedor } = entorno()!
  return steps.readReply(
    () =>
      callGetSalesListingValidation(
        CentroSubasta?.Id ?? 0,
        Venta?.Id ?? 0,
        Vendedor?.Id ?? 0,
        Article?.Id ?? 0,
        Price / 100,
        Client?.Id ?? 0,
        Cut,
      ),
    UNSEEN,
  )
}

export const changeEstado = (steps: ErpSteps, IdsListines: number[], NuevoEstado: 0 | 1, look?: Look) =>
  steps.write(() => callFetchChangeStatusSalesListing({ IdsListines, NuevoEstado }), {
    preloader: t('alhondiga.auctions.info.changingState'),
    look,
  })

/** The row as far as the order line has room for it, or none when that is full; and the question that this needs. */
export async function fitToOrderLine(
  steps: ErpSteps,
  listin: ListinVenta,
  row?: ListinVentaLineaCustom,
): Promise<{ row?: ListinVentaLineaCustom; question?: string }> {
  if (!row || !listin.LineaPedidoVenta || !hasToCheckAuthorized()) return { row }
  const status = await steps.read(() => callFetchStatusOfOrderedGoods(listin), {
    ...UNSEEN,
    tellFailure: () =>
      BkNotification.Alert(t('common.checkYourConnection'), t('alhondiga.auctions.info.errorStatusOfGoods')),
  })
  if (!status || !(status.BultosPedido > 0) || addedBultos(row) <= 0) return { row }

  const pending = status.BultosPedidoPendiente
  const wayOut = `\n\n${t('alhondiga.auctions.info.moreThanOrdered')}`
  if (pending < 1) return { question: t('alhondiga.auctions.info.orderLineCompleteMessage') + wayOut }
  if (addedBultos(row) <= pending) return { row }

  const fit = bultosThatFit(row, pending)
  const question = [
    t('alhondiga.auctions.info.orderLineCompletePart1'),
    row.BultosVendidos,
    t('alhondiga.auctions.info.orderLineCompletePart2'),
    `${pending},`,
    t('alhondiga.auctions.info.orderLineCompletePart3'),
    fit,
    t('alhondiga.auctions.info.orderLineCompletePart4'),
  ].join(' ')
  return { row: withBultos(row, fit), question: question + wayOut }
}
