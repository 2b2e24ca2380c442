/*
 * Lets the user print, weigh, reopen or delete a made pallet from the lists. The reads for
 * weighing and reopening stay bound to the point that was selected when they began, and end in a
 * filled weighing object or a record for the host. A deletion runs in the host's operation and
 * reports a success through onRemoved. The list is then reloaded unless the request never left the
 * device.
 */
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import { reactive, type Ref } from 'vue'
import { byToast, toastConnectionFailed, Unsent, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { shieldTaps } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { callImprimirEtiquetaPaleParaProcesoDePaletizado } from '@/js/services/traceability/paletizado/etiquetas'
import {
  callEliminarPaleConfeccionado,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'
import { callArticulosNumerosSerie } from '@/js/services/traceability/procedimientos/paletizado'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { joinNames } from '@/js/utils/joinNames'
import { puntoSubject } from '../palletizing/puntoSubject'
import { FormatearPropiedadesPale, paleIdOf, type ListedPale } from './listedPale'

/** Reprints labels at the point. */
export function usePaleEtiqueta(idPunto: Ref<number | undefined>) {
  const { print } = useErpCall()

  return async function ImprimirEtiquetaPale(idPale: number, pallet: string | undefined) {
    // The point is taken at the tap; with none there is no request and no shield against further
    // taps.
    const punto = idPunto.value
    if (punto === undefined) return
    shieldTaps()
    const request = () => callImprimirEtiquetaPaleParaProcesoDePaletizado(idPale, punto)
    const what = t('production.weighingSystem.printLabel.of', { pallet })
    const printed = await print(request, { ...byToast(), what })
    if (printed)
      BkNotification.Toast(
        joinNames(t('production.lastGeneratedPallets.printPalletLabel.successToastText'), pallet),
      )
  }
}

/** Weighing, reopening and deleting a made pallet. Each keeps to the pallet that was tapped. */
export function usePaleActions(
  operation: ErpCall['operation'],
  isStillOpen: () => boolean,
  reload: () => Promise<unknown>,
  onRemoved: (pale: ListedPale, punto: PuntoPaletizado | null) => unknown,
) {
  const store = useTraceabilityStore()
  const erp = useErpCall({
    subject: () => store.puntoDePaletizadoSeleccionado && puntoSubject(store.puntoDePaletizadoSeleccionado),
    reload: () => isStillOpen() && reload(),
  })
  const weighing = reactive({ openWeighingReading: false, weight: 0, idANS: 0, numeroSerie: '' })

  /** The back key ends a preloader, and the user may have gone on to something else. */
  function whileWaiting() {
    // Kept from the start of the action: if it began at point 3 and the store now has point 5, or
    // the list has been closed, stillWanted is false.
    const idPunto = store.puntoDePaletizadoSeleccionado?.Id
    const stillWanted = () => isStillOpen() && store.puntoDePaletizadoSeleccionado?.Id === idPunto
    return { ...byToast(), backText: NOT_CANCELLABLE, latest: 'pale', stillWanted }
  }

  async function ModificarPesaje(pale: ListedPale) {
    const serialNumber = pale.NumeroSerie
    const rows = await erp.read(
      () => callArticulosNumerosSerie(`numeroserie:${serialNumber}`),
      whileWaiting(),
    )
    // Only a missing result stops here. An empty list of rows passes and is reported as no stock.
    if (!rows) return
    if (!rows[0])
      return BkNotification.Failure(
        t('production.lastGeneratedPallets.modifyWeight.noStockToastText', { serialNumber }),
      )
    // A row without a gross weight starts the weighing at 0.
    const weight = rows[0].PesoBruto ?? 0
    Object.assign(weighing, {
      openWeighingReading: true,
      weight,
      idANS: paleIdOf(pale),
      numeroSerie: serialNumber,
    })
  }

  /** Gives the record with which the host reopens it. */
  async function prepareReopening(pale: ListedPale) {
    // Checked before any request, so a pallet in progress rules out even a row that is ready to
    // reopen.
    if (store.paleEnCurso)
      return BkNotification.Failure(t('production.lastGeneratedPallets.cannotReopenPalletInProcess'))
    // Rows found by a search carry their stock lines already, while those of the latest pallets
    // need the read below.
    if ('Articulo' in pale) return pale

    const found = await erp.readAction(
      () => callObtenePalePorNumeroDeSerie(pale.NumeroSerie, true, true, true),
      {
        ...whileWaiting(),
        preloader: t('production.lastGeneratedPallets.reopeningPallet.preloaderText'),
      },
    )
    if (found === undefined) return
    if (!found?.Existencias?.length)
      return BkNotification.Failure(t('production.lastGeneratedPallets.reopeningPallet.noStockSerialNumber'))
    // Stock lines can be there and still lack the product, container or pallet type; the user is
    // then told and the result is undefined, so the host must expect no record.
    return FormatearPropiedadesPale(found)
  }

  function canDelete(pale: ListedPale) {
    // Both sides go through paleIdOf because the rows differ in shape: one with Id 12 matches one
    // that has only Id_NumeroSerie 12. If the store has no points yet, the second search gives
    // undefined, which counts as not reopened.
    const isReopened =
      (store.paleEnCurso?.PaleReabierto && paleIdOf(store.paleEnCurso) === paleIdOf(pale)) ||
      store.coleccionTiposDeEnvasadosEstablecidosEnLosPuntosDePaletizado?.some(
        ({ PaleEnRetrabajo }) => PaleEnRetrabajo?.Id === paleIdOf(pale),
      )
    if (isReopened) BkNotification.Failure(t('production.lastGeneratedPallets.cannotDeleteReopenedPallet'))
    return !isReopened
  }

  async function ConfirmacionEliminarPale(pale: ListedPale) {
    if (!canDelete(pale)) return // A reopening may have ended while the question was open.
    // Taken before the wait, since another point may be selected by the time onRemoved is called;
    // it must get the one where the deletion began.
    const punto = store.puntoDePaletizadoSeleccionado
    // Becomes true only when the failure is an Unsent. A refusal or a lost reply leaves it false,
    // and the reload at the end depends on that difference.
    let isUnsent = false
    const removed = await operation(
      async ({ writeAction }) => {
        const done = await writeAction(() => callEliminarPaleConfeccionado(paleIdOf(pale)), {
          ...byToast(),
          tellFailure(error) {
            isUnsent = error instanceof Unsent
            toastConnectionFailed(error)
          },
          backText: NOT_CANCELLABLE,
          preloader: t('production.lastGeneratedPallets.deletePallet.preloaderText'),
        })
        if (done) onRemoved(pale, punto) // Also when nobody waits for it any longer.
        return done
      },
      { what: t('production.palletizing.works.delete', { pallet: pale.NumeroSerie }) },
    )
    if (removed)
      BkNotification.Toast(
        joinNames(t('production.lastGeneratedPallets.deletePallet.successToastText'), pale.NumeroSerie),
      )
    // Not tied to success: after a lost reply the pallet may be gone all the same, and only a new
    // list shows it. An unsent deletion has changed nothing, so that reload is spared.
    if (!isUnsent) await reload()
  }

  return { weighing, ModificarPesaje, prepareReopening, canDelete, ConfirmacionEliminarPale }
}
