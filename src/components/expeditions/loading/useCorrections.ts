import { EstadoPosicion } from '@tillora/common/sales/expedicion'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { callChangeStatusPale, callChangeTemperaturePale } from '@/js/services/expeditions/loading'
import { callDeleteLinesExpedition } from '@/js/services/expeditions/loadingOrders'
import { alerted, toldBy } from '../erpFailure'
import { numberOf } from '../ordenCarga'
import type { PaleRow } from './posiciones'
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

  const warning = (key: string) =>
    toldBy(reason => BkNotification.Alert(`${text(key)}. ${reason}`, text('common.warning')))

  const unload = (rows: PaleRow[]) =>
    erp.operation(steps =>
      Promise.all(
        rows.map(async ({ Id, UnidadContenedora: pale }) => {
          const done = await steps.writeAction(
            () => callChangeStatusPale(pale.Id, Id, orden.Id, EstadoPosicion.Pendiente),
            {
              ...warning('commercialization.info.couldNotDeletePalletLoad'),
              preloader: text('commercialization.info.deletingPalletLoad', { pallet: pale.NumeroSerie }),
            },
          )
          if (done) changePosicion({ Id, Estado: EstadoPosicion.Pendiente })
        }),
      ),
    )

  const unreserve = (rows: PaleRow[]) =>
    erp.operation(async steps => {
      for (const { Id, UnidadContenedora: pale } of rows) {
        const done = await steps.write(() => kind.callUnreserve(pale.Id, Id, orden.Id), {
          ...alerted(text('common.warning')),
          preloader: text('commercialization.info.deletingPalletReservation', { pallet: pale.NumeroSerie }),
        })
        if (!done) break
        changePosicion({ Id, Estado: EstadoPosicion.Pendiente, UnidadContenedora: null })
      }
      void reloadDelPedido()
    })

  const setTemperatura = (rows: PaleRow[], TemperaturaPale: number | string) =>
    erp.operation(steps =>
      Promise.all(
        rows.map(async ({ Id, UnidadContenedora: pale }) => {
          const done = await steps.writeAction(
            () => callChangeTemperaturePale(pale.Id, Id, TemperaturaPale),
            {
              ...warning('commercialization.info.couldNotChangePalletTemperature'),
              preloader: text('commercialization.info.changingPalletTemperature', {
                pallet: pale.NumeroSerie,
              }),
            },
          )
          if (done) changePosicion({ Id, TemperaturaPale })
        }),
      ),
    )

  const deleteLinea = () =>
    erp.operation(async steps => {
      const doomed = linea.value
      const isSure = await confirm({
        title: text('commercialization.deletingLoadingOrderLine.title'),
        text: text('commercialization.deletingLoadingOrderLine.text', { order: numberOf(orden) }),
        danger: true,
      })
      if (!isSure) return
      const done = await steps.write(() => callDeleteLinesExpedition([doomed]), {
        ...alerted(text('common.warning')),
        preloader: text('commercialization.info.deletingExpeditionLine'),
      })
      if (done && done.reply !== null) await ((orden.Lineas?.length ?? 0) > 1 ? toDocument() : toList())
    })

  return { unload, unreserve, setTemperatura, deleteLinea }
}
