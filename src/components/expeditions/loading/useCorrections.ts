/*
 * Takes back loading, reservations and temperatures of pallets on one line of a loading order, and
 * deletes the line itself. The ERP is asked first, and changePosicion puts a change on the shared
 * line once its write has succeeded, so a refused pallet keeps its state on the screen. Unloading
 * and temperatures send the requests for all chosen pallets together; reservations go one by one,
 * so that a missing reply can stop the rest. Deleting compares the line with a fresh copy of the
 * order before it writes, and then leaves for the document or the list.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import { EstadoPosicion } from '@tillora/common/sales/expedicion'
import { byAlert, failureText, reasonOf, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t, withColon } from '@/js/i18n'
import { callChangeStatusPale, callChangeTemperaturePale } from '@/js/services/expeditions/loading'
import { callDeleteLinesExpedition } from '@/js/services/expeditions/loadingOrders'
import { joinNames } from '@/js/utils/joinNames'
import { fetchOrden, loadOf, numberOf, onPales, pedidoOf, whatFor } from '../ordenCarga'
import { findLinea, type PaleRow } from './posiciones'
import type { LineaState } from './useLinea'

/** Undoing what was done on the line, and its pallets' temperatures. */
export function useCorrections({
  orden,
  kind,
  erp,
  linea,
  changePosicion,
  reloadDelPedido,
  toDocument,
  toList,
}: LineaState) {
  const { text } = kind

  /** An alert that says first what was not possible, and then why. */
  function warning(key: string) {
    // The key gives the first sentence and the ERP or the failed call the second, so an alert
    // reads "Could not delete. Reason".
    const tell = (reason: string) => BkNotification.Alert(`${text(key)}. ${reason}`, text('common.warning'))
    // Spread into the options of a write: a refusal and a failed call differ only in where their
    // reason comes from.
    return {
      onRefused: (refusal: Respuesta) => tell(reasonOf(refusal)),
      tellFailure: (error: unknown) => tell(failureText(error)),
    }
  }

  const palesOf = (rows: PaleRow[]) => rows.map(({ UnidadContenedora }) => UnidadContenedora)

  // The writes run together and each pallet handles its own result, so one refusal does not hold
  // back the others.
  const unload = (rows: PaleRow[]) =>
    erp.operation(
      steps =>
        Promise.all(
          rows.map(async ({ Id, UnidadContenedora: pale }) => {
            const done = await steps.writeAction(
              () => callChangeStatusPale(pale.Id, Id, orden.Id, EstadoPosicion.Pendiente),
              {
                what: whatFor(t('commercialization.common.deleteLoad'), [pale]),
                ...warning('commercialization.info.couldNotDeletePalletLoad'),
                preloader: text('commercialization.info.deletingPalletLoad', { pallet: pale.NumeroSerie }),
              },
            )
            // Estado alone is sent as the change. Unlike in unreserve, no null is passed for the
            // pallet.
            if (done) changePosicion({ Id, Estado: EstadoPosicion.Pendiente })
          }),
        ),
      onPales(orden, t('commercialization.common.deleteLoad'), palesOf(rows)),
    )

  async function unreserve(rows: PaleRow[]) {
    const action = t('commercialization.common.deleteReservation')
    // A copy that serves as the queue: it is emptied below, while rows must stay whole to name the
    // operation and belongs to the caller.
    const left = [...rows]

    /** Without a reply the rest would fare the same. */
    function skipRest() {
      // Taking everything out both names the pallets that were not sent and ends the loop that
      // runs while the queue has any.
      const skipped = palesOf(left.splice(0))
      return skipped.length
        ? `\n\n${t('common.unconfirmed.notSent', { what: whatFor(action, skipped) })}`
        : ''
    }

    async function unreserveNext(steps: ErpSteps) {
      // Taken off before the write, so a pallet whose own call fails is not listed among those
      // never sent. With three pallets and no reply for the second, only the third is named as not
      // sent.
      const { Id, UnidadContenedora: pale } = left.shift()!
      const tell = (reason: string) =>
        BkNotification.Alert(`${withColon(pale.NumeroSerie)} ${reason}`, text('common.warning'))
      const done = await steps.write(() => kind.callUnreserve(pale.Id, Id, orden.Id), {
        what: whatFor(action, [pale]),
        preloader: text('commercialization.info.deletingPalletReservation', { pallet: pale.NumeroSerie }),
        // After a refusal the queue is left alone, and the next pallet is tried.
        onRefused: refusal => tell(reasonOf(refusal)),
        tellFailure: error => tell(failureText(error) + skipRest()),
      })
      // The null empties the slot, so that it no longer holds the pallet whose reservation is
      // gone.
      if (done) changePosicion({ Id, Estado: EstadoPosicion.Pendiente, UnidadContenedora: null })
    }

    const { ended } = erp.begin(
      async steps => {
        // One request at a time: skipRest can only hold back pallets that have not been sent yet.
        while (left.length) await unreserveNext(steps)
      },
      onPales(orden, action, palesOf(rows)),
    )
    if ((await ended).how === 'done') void reloadDelPedido()
  }

  const setTemperatura = (rows: PaleRow[], TemperaturaPale: number | string) =>
    erp.operation(
      steps =>
        Promise.all(
          rows.map(async ({ Id, UnidadContenedora: pale }) => {
            // The temperature is passed on as it came, number or string, and the same value goes
            // to the line below.
            const done = await steps.writeAction(
              () => callChangeTemperaturePale(pale.Id, Id, TemperaturaPale),
              {
                what: whatFor(t('commercialization.common.changeTemperature'), [pale]),
                ...warning('commercialization.info.couldNotChangePalletTemperature'),
                preloader: text('commercialization.info.changingPalletTemperature', {
                  pallet: pale.NumeroSerie,
                }),
              },
            )
            if (done) changePosicion({ Id, TemperaturaPale })
          }),
        ),
      onPales(orden, t('commercialization.common.changeTemperature'), palesOf(rows)),
    )

  async function deleteLinea() {
    // Kept from before the question, because a reload may replace linea.value while the dialog is
    // open. What the user confirmed is what the ERP's line is compared with.
    const shown = linea.value
    const isSure = await confirm({
      title: joinNames(
        text('commercialization.deletingLoadingOrderLine.title'),
        pedidoOf(shown.LineaPedidoVenta) || shown.Producto?.Nombre,
      ),
      text: text('commercialization.deletingLoadingOrderLine.text', { order: numberOf(orden) }),
      danger: true,
    })
    if (!isSure) return
    const lineasLeft = await erp.operation(
      async steps => {
        const present = await steps.read(() => fetchOrden(orden))
        // Undefined means that the order could not be read. A null order goes on, with an empty
        // list of lines in which nothing is found.
        if (present === undefined) return
        const now = await steps.onNow({
          // That it is gone is told as the page loads again.
          read: async () => findLinea(present?.Lineas ?? [], shown),
          shown,
          judgedBy: linea => loadOf([linea]),
        })
        // Without a line to go on with, nothing is deleted and the result stays undefined, so this
        // method does not navigate.
        if (!now) return
        const done = await steps.write(() => callDeleteLinesExpedition([now]), {
          ...byAlert(text('common.warning')),
          preloader: text('commercialization.info.deletingExpeditionLine'),
        })
        // The order was read before the deletion, so the deleted line is still counted: three
        // lines give 2, a single one gives 0.
        if (done) return (present?.Lineas?.length ?? 0) - 1
      },
      { what: `${t('commercialization.common.deleteLine')} ${numberOf(orden)}-${shown.Orden ?? ''}` },
    )
    // Zero is a result too, hence the comparison with undefined. With 2 lines left the document is
    // shown; with 0 the page goes to the list.
    if (lineasLeft !== undefined) await (lineasLeft ? toDocument() : toList())
  }

  return { unload, unreserve, setTemperatura, deleteLinea }
}
