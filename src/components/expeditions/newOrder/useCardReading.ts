/*
 * Takes a pallet that has been read through a chain of checks and, at its end, puts it into
 * `linea` as a slot. `usePaleReadings` hands the reading to `take`, which looks the pallet up,
 * compares its product, asks for its state and lets `mayTake` decide before `add` writes to the
 * line. A step that says no ends the chain, and the line stays as it was. With continuous reading
 * `mayTake` asks no questions: the settings alone decide.
 */
import type { EstadoPaleParaCarga, LineaExpedicion } from '@tillora/common/sales/expedicion'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { useParamRef } from '@tillora/params'
import { alertRefusedKind } from '@/components/common/reading/refuseReading'
import { alertConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callObtenePalePorCodigoDeBarras,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'
import { translated } from '../expeditionKind'
import { holdsProducto, numberOf } from '../ordenCarga'
import { askEstado } from '../reading/askEstado'
import { otherKindOf, type PaleReading } from '../reading/lookUpPale'
import { useOutcome } from '../reading/useOutcome'
import { usePaleReadings } from '../reading/usePaleReadings'
import { canSharePale, holdsPale, newPosicion } from './draft'

/**
 * Reads pallets into a line that is not saved yet, one of `lineas`. Their slots tell the ERP which reservations
 * to undo.
 */
export function useCardReading(linea: LineaExpedicion, lineas: () => LineaExpedicion[]) {
  const erp = useErpCall()
  const outcome = useOutcome(translated)
  const isContinuous = useParamRef('LecturaContinuaCargasExpediciones')
  const mayMove = useParamRef('PermitirMoverPalesReservadosEnOrdenCarga')
  const mayDropReserva = useParamRef('EliminarReservaAnteriorExpediciones')

  /** With continuous reading on a sheet that goes by itself, as the next pallet follows at once. */
  function refuse(sentences: string[], briefly?: string) {
    const reason = sentences.join('. ')
    if (!isContinuous.value) BkNotification.Alert(reason, t('common.information'))
    else outcome.failure(briefly ?? reason)
    return false
  }

  /** Whether the pallet may leave whatever holds it. */
  async function mayTake(pallet: string, estado: EstadoPaleParaCarga) {
    const order = numberOf(estado.OrdenCargaReserva)
    const couldNot = t('commercialization.info.couldNotLoadPalletText', { pallet })
    const notLoaded = t('commercialization.info.palletNotLoaded', { pallet })
    // A pallet that is already loaded stays where it is: no setting and no question gets past
    // this.
    if (estado.CargadoOrdenCarga)
      return refuse([couldNot, t('commercialization.info.palletAlreadyLoadedInOtherLoadingOrder', { order })])

    if (estado.ReservadoOrdenCarga) {
      const isReserved = t('commercialization.info.palletIsReservedInLoadingOrder', { order })
      if (!mayMove.value)
        return refuse(
          [couldNot, isReserved, t('commercialization.info.deleteLoadingOrderReservation')],
          notLoaded,
        )
      const text = `${isReserved}. ${t('commercialization.info.doYouWantToDeleteThisReservation')}`
      // Continuous reading takes the permission to move as the answer. Otherwise the user decides,
      // and declining ends the reading without a further message.
      if (!isContinuous.value && !(await confirm({ text, ok: t('common.confirm') }))) return false
    }

    // This also runs after a loading order's reservation has been given up, so a pallet that is
    // held by both kinds of order can raise two questions in a row.
    if (!estado.PedidoVentaReserva || mayDropReserva.value) return true
    // The list can be empty because this branch runs in continuous mode, where `refuse` shows the
    // brief text.
    if (isContinuous.value) return refuse([], notLoaded)
    const isReserved = t('commercialization.info.palletIsReservedInSalesOrder', {
      pallet,
      salesOrder: numberOf(estado.PedidoVentaReserva),
    })
    return confirm({
      text: `${isReserved}. ${t('commercialization.info.doYouWantToCancelReservationNoArguments')}`,
      ok: t('commercialization.info.deleteReserv'),
    })
  }

  function add(pale: UnidadContenedora, { ReservadoOrdenCarga, PedidoVentaReserva }: EstadoPaleParaCarga) {
    const names = { pallet: pale.NumeroSerie }
    // Its own line comes first, so that a pallet read twice gets the message for that. The check
    // below then only ever matches other lines.
    if (holdsPale(linea, pale))
      return outcome.failure(
        t('commercialization.expeditionsNoSalesOrder.newCard.info.palletAlreadyLoaded', names),
      )
    if (lineas().some(other => holdsPale(other, pale) && !canSharePale(other, linea)))
      return outcome.failure(
        t('commercialization.expeditionsNoSalesOrder.newCard.info.palletOnAnotherLine', names),
      )
    // Both flags come from the state that `mayTake` has let through, so by now a setting or the
    // user has agreed to what they ask for.
    linea.Desglose.push({
      ...newPosicion(pale),
      MoverPaletsEntreOrdenes: ReservadoOrdenCarga,
      EliminarReservas: !!PedidoVentaReserva,
    })
    // The planned count only grows when the slots overtake it: with 2 planned and 2 read, a third
    // pallet makes it 3, while 5 planned stay 5.
    if (linea.Desglose.length > linea.CantidadTotalPales) linea.CantidadTotalPales++
    outcome.success(t('commercialization.expeditionsNoSalesOrder.newCard.info.palletLoaded', names))
    return true
  }

  async function take(reading: PaleReading) {
    const { codigo, isBarcode } = reading
    // Taken once per reading, so that both calls to the ERP report in the same way even if the
    // setting changes between them.
    const isQuiet = !!isContinuous.value
    const lookUp = isBarcode ? callObtenePalePorCodigoDeBarras : callObtenePalePorNumeroDeSerie
    const pale = await erp.readAction(() => lookUp(codigo, true, false), {
      preloader: !isQuiet && t('codeScanner.info.validatingSerialNumber'),
      backText: t('codeScanner.info.validationCanceled'),
      onRefused: alertRefusedKind(otherKindOf(reading)),
      tellFailure: isQuiet ? error => outcome.noReply(codigo, error) : alertConnectionFailed,
    })
    if (!pale) return
    const pallet = pale.NumeroSerie
    // Checked before the state is asked for, which saves a second call for a pallet that does not
    // fit the line.
    if (!holdsProducto(pale, linea))
      return outcome.failure(
        t('commercialization.expeditionsNoSalesOrder.newCard.info.sameLineArticle', { pallet }),
      )

    const estado = await askEstado(erp, pale, {
      text: translated,
      isQuiet,
      tell: isQuiet ? reason => outcome.failure(reason, { hasSound: true }) : BkNotification.Alert,
    })
    // `add` runs without a further wait after the last answer, so its checks for duplicates see
    // the lines as they are at that moment.
    if (estado && (await mayTake(pallet, estado))) return add(pale, estado)
  }

  const { read, afterReadings } = usePaleReadings(outcome, take)
  /** The line must not go on to be saved without the pallets that are still being checked. */
  const scannerClosed = () => isContinuous.value && afterReadings(() => {})

  // A cleared field falls back to the number of pallets read, so null with 3 slots gives 3. A
  // typed 0 is kept, as `??` replaces only a missing value.
  const setCount = (count: number | null) => void (linea.CantidadTotalPales = count ?? linea.Desglose.length)

  return { outcome, isContinuous, read, scannerClosed, setCount }
}
