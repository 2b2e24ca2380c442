/*
 * Puts a listing's questions to the ERP and words some of the messages that follow: whether the
 * sale still takes listings, whether an equal listing exists, and how much of a row the order line
 * has room for. It also sends changes of status. The calls run through the `ErpSteps` that the
 * caller hands in, and nothing is kept here from one call to the next. Prices are held in
 * hundredths and leave in units.
 */
import { findRecord } from '@tillora/common/entidad'
import type { Respuesta } from '@tillora/common/respuesta'
import type { ListinVenta, ListinVentaLineaCustom } from '@tillora/common/sales/subasta'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { connectionText, reasonOf, type ErpSteps } from '@/composables/useErpCall'
import type { Look } from '@/js/common/erp/runTap'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callFetchChangeStatusSalesListing,
  callFetchStatusOfOrderedGoods,
  callGetSalesListingValidation,
} from '@/js/services/auctions/listings'
import { entorno } from '@/js/stores/entorno'
import { joinNames } from '@/js/utils/joinNames'
import { findVentas, hasToCheckAuthorized } from '../auctionLookups'
import { isVentaUsable } from '../rules/bloqueos'
import { addedBultos, bultosThatFit, numberOf, withBultos } from '../rules/lineas'
import type { Head } from '../rules/listin'
import { inUnits } from '../rules/precios'

/** To the sale's page. */
export type GoBack = (loadUserEnviroment?: boolean) => Promise<unknown>

const UNSEEN = { preloader: false } as const

/** An order belongs to its customer, so the listing is not tied to it. */
export const tellOtherBuyer = ({ PedidoVenta }: Partial<LineaPedidoVenta>) =>
  BkNotification.Failure(
    t('alhondiga.auctions.info.otherBuyer', { pedido: PedidoVenta ? numberOf(PedidoVenta) : '' }),
  )

export const alertNotSaved = (refusal: Pick<Respuesta, 'Mensaje'>) =>
  BkNotification.Alert(reasonOf(refusal), t('alhondiga.auctions.info.errorSaveListin'))

/** Whether the sale still takes listings. */
export async function isVentaOpen(steps: ErpSteps, goBack: GoBack) {
  const venta = entorno()?.Venta
  const found = venta ? await steps.read(() => findVentas(venta.NumeroVenta), UNSEEN) : []
  // A read that gives nothing proves nothing about the sale: the answer is false, but the user
  // stays on the page. Only a list that was read can lead to the message and the way back.
  if (!found) return false
  if (isVentaUsable(findRecord(found, venta))) return true
  BkNotification.Failure(t('alhondiga.auctions.info.saleBlocked'))
  await goBack(true)
  return false
}

/** `Tag` is the listing that has these values already. */
export function findEqualListin(steps: ErpSteps, { Article, Price, Client, Cut }: Head) {
  // The environment must be loaded by now, or this throws. A missing id goes out as 0, and the
  // price is turned into units: 1250 is sent as 12.5.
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

/**
 * Closing passes 1. `look` is how the caller finds out what became of the write when no reply
 * comes.
 */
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
  // Without a row, an order line or the check on authorized persons there is nothing to limit, so
  // the row passes as it is and the ERP is not asked.
  if (!row || !listin.LineaPedidoVenta || !hasToCheckAuthorized()) return { row }
  const status = await steps.read(() => callFetchStatusOfOrderedGoods(inUnits(listin)), {
    ...UNSEEN,
    tellFailure: error =>
      BkNotification.Alert(connectionText(error), t('alhondiga.auctions.info.errorStatusOfGoods')),
  })
  // A failed read does not hold up the sale: the row passes whole. So does one that adds no
  // packages, since it needs no room. The negated comparison also catches an ordered quantity that
  // is missing.
  if (!status || !(status.BultosPedido > 0) || addedBultos(row) <= 0) return { row }

  const pending = status.BultosPedidoPendiente
  const wayOut = `\n\n${t('alhondiga.auctions.info.moreThanOrdered')}`
  // By its number: the listing is closed without this batch.
  const isFull = joinNames(numberOf(row.Partida), t('alhondiga.auctions.info.orderLineCompleteMessage'))
  // No row goes back here, so the caller can tell a full order line from a shortened row, which
  // comes with a question too.
  if (pending < 1) return { question: isFull + wayOut }
  if (addedBultos(row) <= pending) return { row }

  // With 3 pending, a row that adds 3 has passed unchanged above; one that adds 5 is cut down
  // here. The caller must put the question, as nothing is asked in this function.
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
