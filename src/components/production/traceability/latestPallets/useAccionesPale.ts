/*
 * Carries out what an operator can do with a made pallet: reprint its label, read its weight for a
 * correction, prepare its reopening or delete it. The reads for weight and reopening share one ERP
 * caller and the same conditions for a late reply. Deleting goes through the operation that the
 * host passes in, and a reload follows its success. The store supplies the selected point and the
 * reopened pallets that block a deletion.
 */
import { reactive, type Ref } from 'vue'
import { toastConnectionFailed, toastRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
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
import { puntoSubject } from '../palletizing/puntoSubject'
import { FormatearPropiedadesPale, idDePale, type PaleListado } from './paleListado'

const BY_TOAST = { onRefused: toastRefusal, tellFailure: toastConnectionFailed, backText: NOT_CANCELLABLE }

/** Reprints labels at the point. It has no preloader, so it does not share the lock of the other actions. */
export function useEtiquetaPale(idPunto: Ref<number | undefined>) {
  const { writeAction } = useErpCall()

  return async function ImprimirEtiquetaPale(idPale: number) {
    // Read once, so that the check and the request use the same point even if the ref changes
    // meanwhile.
    const punto = idPunto.value
    if (punto === undefined) return
    shieldTaps()
    const impresa = await writeAction(() => callImprimirEtiquetaPaleParaProcesoDePaletizado(idPale, punto), {
      ...BY_TOAST,
      preloader: false,
    })
    if (impresa) BkNotification.Toast(t('production.lastGeneratedPallets.printPalletLabel.successToastText'))
  }
}

/** Weighing, reopening and deleting a made pallet. Each keeps to the pallet that was tapped. */
export function useAccionesPale(
  operation: ErpCall['operation'],
  sigueAbierto: () => boolean,
  recargar: () => Promise<unknown>,
) {
  const store = useTraceabilityStore()
  const erp = useErpCall({
    // A function, because the selected point can change while this caller lives.
    subject: () => store.puntoDePaletizadoSeleccionado && puntoSubject(store.puntoDePaletizadoSeleccionado),
    reload: () => sigueAbierto() && recargar(),
  })
  const pesaje = reactive({ openWeighingReading: false, weight: 0, idANS: 0, numeroSerie: '' })

  /** The back key ends a preloader, and the user may have gone on to something else. */
  function mientrasEspere() {
    // The point is fixed when the action starts and compared with the store later: begun at point
    // 3, a reply that comes after a switch to point 5 is no longer wanted.
    const idPunto = store.puntoDePaletizadoSeleccionado?.Id
    const stillWanted = () => sigueAbierto() && store.puntoDePaletizadoSeleccionado?.Id === idPunto
    return { ...BY_TOAST, latest: 'pale', stillWanted }
  }

  async function ModificarPesaje(pale: PaleListado) {
    const serialNumber = pale.NumeroSerie
    const filas = await erp.read(
      () => callArticulosNumerosSerie(`numeroserie:${serialNumber}`),
      mientrasEspere(),
    )
    if (!filas) return
    // An empty array is truthy and gets as far as this notice; a read without a result has already
    // ended quietly above.
    if (!filas[0])
      return BkNotification.Toast(
        t('production.lastGeneratedPallets.modifyWeight.noStockToastText', { serialNumber }),
      )
    const weight = filas[0].PesoBruto ?? 0
    // Filled in place, since the host holds this same reactive object; a copy would not reach it.
    Object.assign(pesaje, {
      openWeighingReading: true,
      weight,
      idANS: idDePale(pale),
      numeroSerie: serialNumber,
    })
  }

  /** Gives the record with which the host reopens it. */
  async function prepararReapertura(pale: PaleListado) {
    if (store.paleEnCurso)
      return BkNotification.Toast(t('production.lastGeneratedPallets.cannotReopenPalletInProcess'))
    // A row that already has its Articulo is handed back as it is, without another read.
    if ('Articulo' in pale) return pale

    const leido = await erp.readAction(
      () => callObtenePalePorNumeroDeSerie(pale.NumeroSerie, true, true, true),
      {
        ...mientrasEspere(),
        preloader: t('production.lastGeneratedPallets.reopeningPallet.preloaderText'),
      },
    )
    // Undefined means that the read gave no result, and nothing more is said here. Null, or a
    // pallet without Existencias, goes on to the notice below.
    if (leido === undefined) return
    if (!leido?.Existencias?.length)
      return BkNotification.Toast(t('production.lastGeneratedPallets.reopeningPallet.noStockSerialNumber'))
    return FormatearPropiedadesPale(leido)
  }

  function sePuedeEliminar(pale: PaleListado) {
    // A pallet counts as reopened when it is the one in progress and marked PaleReabierto, or when
    // one of the points in the store has it as PaleEnRetrabajo. With pallet 7 in either place,
    // deleting 7 shows the toast and gives false.
    const estaReabierto =
      (store.paleEnCurso?.PaleReabierto && idDePale(store.paleEnCurso) === idDePale(pale)) ||
      store.coleccionTiposDeEnvasadosEstablecidosEnLosPuntosDePaletizado?.some(
        ({ PaleEnRetrabajo }) => PaleEnRetrabajo?.Id === idDePale(pale),
      )
    if (estaReabierto) BkNotification.Toast(t('production.lastGeneratedPallets.cannotDeleteReopenedPallet'))
    return !estaReabierto
  }

  async function ConfirmacionEliminarPale(pale: PaleListado) {
    if (!sePuedeEliminar(pale)) return // A reopening may have ended while the question was open.
    const eliminado = await operation(({ writeAction }) =>
      writeAction(() => callEliminarPaleConfeccionado(idDePale(pale)), {
        ...BY_TOAST,
        preloader: t('production.lastGeneratedPallets.deletePallet.preloaderText'),
        reload: recargar,
      }),
    )
    // Without a success, neither the toast nor the reload below runs.
    if (!eliminado) return
    BkNotification.Toast(t('production.lastGeneratedPallets.deletePallet.successToastText'))
    await recargar()
  }

  return { pesaje, ModificarPesaje, prepararReapertura, sePuedeEliminar, ConfirmacionEliminarPale }
}
