/*
 * Holds the step in which a pallet's origins are gathered and saved before its finish goes on.
 * `asignar` opens it, starts `cargar` and returns a promise that stays pending while the operator
 * adds pallets through `leerPale` or `anadir`. `confirmar` sends the list, and `terminar` settles
 * the promise with the outcome. The list itself lives in the store, while `responder` marks which
 * finish is waiting, so that late replies to an earlier one can be told apart.
 */
import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import type { ConId } from '@tillora/common/entidad'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callUpdateOriginDataOfAssignedBoxXSerialNumber } from '@/js/services/traceability/paletizado/datosOrigen'
import {
  callExistenciasXPaleParaJSON,
  callNumeroSerieOrigenXArticuloElaborado,
} from '@/js/services/traceability/procedimientos/datosOrigen'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { notifyReadingError } from '@/js/utils/notifyReadingError'
import { fetchPaleEnCurso } from '../fetchPaleEnCurso'
import { contarEnvases, numeroSerieDe, paraGuardar, recienCargados, type Origen } from './origenes'

/**
 * Read inside computed values, so it has to be reactive for the checks to follow the boxes.
 */
export interface ContenidoPale {
  /** The boxes read into the pallet. */
  articulosAsignados: number
  /** The containers that it takes; 0 when that is not known. */
  totalEnvases: number
  /**
   * When null, pallets are looked up with product Id 0.
   */
  productoPaleEnCurso: ConId | null
}

/** The origins of one pallet, from the moment that its finish asks for them until they are saved or given up. */
export function useDatosOrigen(contenido: ContenidoPale) {
  const store = useTraceabilityStore()
  const { read, operation } = useErpCall()
  /** Answers the finish that waits. */
  const responder = shallowRef<(guardado: boolean) => void>()
  /** Undefined until the ERP has told. */
  const pale = shallowRef<PaleConfeccionado | null>()
  const idPunto = ref(0)
  const cargaFallida = ref(false)

  // Null in the store reads as an empty list.
  const origenes = computed(() => store.datosOrigenPale ?? [])
  const envases = computed(() => contarEnvases(origenes.value))
  // With the total unknown (0) and 40 boxes read, the target is 40, so the pallet counts as
  // complete.
  const objetivo = computed(() => contenido.totalEnvases || contenido.articulosAsignados)
  const paleCompleto = computed(() => contenido.articulosAsignados === objetivo.value)
  // The first obstacle found wins. With 40 boxes read, 38 containers in the origins give the
  // quantity text; 40 containers against a total of 48 give the incomplete pallet text. Undefined
  // means that saving may go on.
  const impedimento = computed(() => {
    if (!origenes.value.length) return t('production.assignOriginData.info.noBatchToastText')
    if (envases.value !== contenido.articulosAsignados)
      return t('production.assignOriginData.info.differentPackageQuantityToastText')
    return paleCompleto.value
      ? undefined
      : t('production.assignOriginData.info.differentElaboratedArticleQuantityToastText')
  })

  /** Whether the origins were saved, so that the finish may go on. */
  function asignar() {
    // Answers a finish still waiting with false; once its resolver is replaced, its promise could
    // no longer settle.
    terminar(false)
    store.datosOrigenPale = null
    pale.value = undefined
    idPunto.value = store.puntoDePaletizadoSeleccionado?.Id ?? 0
    // The executor runs at once, so `responder` is set before `cargar` captures it for its
    // replies.
    const guardado = new Promise<boolean>(resolve => (responder.value = resolve))
    void cargar()
    return guardado
  }

  function terminar(guardado: boolean) {
    // Clearing the resolver afterwards makes a second call harmless and closes the form.
    responder.value?.(guardado)
    responder.value = undefined
  }
  // A finish still waiting when the scope goes away gets false instead of hanging.
  onScopeDispose(() => terminar(false))

  /** For replies: whether the finish that asked is still the one that waits. */
  function mientrasEspere(elQueEspera = responder.value) {
    // The resolver serves as the token: each `asignar` makes a new one, so a reply asked for under
    // an earlier one no longer matches.
    return () => responder.value === elQueEspera
  }

  /** Not the store's pallet: after a refresh that failed, that may be one which is long finished. */
  async function leerOrigenes(idPunto: number) {
    const enCurso = await fetchPaleEnCurso(idPunto)
    // With no pallet in progress there is nothing to look up, and the origins are empty.
    const filas = enCurso
      ? await callNumeroSerieOrigenXArticuloElaborado(enCurso.Id_NumeroSerie, idPunto)
      : []
    return { enCurso, filas: recienCargados(filas) }
  }

  async function cargar() {
    cargaFallida.value = false
    const leido = await read(() => leerOrigenes(idPunto.value), {
      preloader: t('common.loading'),
      backText: NOT_CANCELLABLE,
      stillWanted: mientrasEspere(),
      tellFailure: () => (cargaFallida.value = true),
    })
    // Without a usable reply, both the pallet and the list stay as they were.
    if (!leido) return
    pale.value = leido.enCurso
    store.datosOrigenPale = leido.filas
  }

  function anadir(nuevos: Origen[]) {
    // Builds a new array, and leaves the store alone when there is nothing to add.
    if (nuevos.length) store.datosOrigenPale = [...origenes.value, ...nuevos]
  }

  /** False when the operator had better read again. */
  async function leerPale(code: string) {
    const idProducto = contenido.productoPaleEnCurso?.Id ?? 0
    const respuesta = await read(() => callExistenciasXPaleParaJSON(code, idProducto), {
      preloader: t('codeScanner.info.validatingSerialNumber'),
      backText: t('codeScanner.info.validationCanceled'),
      stillWanted: mientrasEspere(),
      tellFailure: () => notifyReadingError(t('common.checkYourConnection')),
    })
    if (!respuesta) return false

    const [leido] = respuesta
    // An unknown code is reported yet returns true, unlike a duplicate, which returns false.
    if (!leido) {
      notifyReadingError(t('production.assignOriginData.scanValidation.palletNotFound', { code }))
      return true
    }
    const serialNumber = numeroSerieDe(leido)
    // Duplicates are judged by serial number, not by Id.
    if (origenes.value.some(origen => numeroSerieDe(origen) === serialNumber)) {
      notifyReadingError(
        t('production.assignOriginData.scanValidation.palletAlreadyExistsInTheList', { serialNumber }),
      )
      return false
    }
    anadir([leido])
    return true
  }

  /** Ends the step whatever comes of it. */
  const confirmar = () =>
    operation(async erp => {
      if (!responder.value) return
      // An obstacle is shown and ends the step with false, so the finish has to ask again.
      if (impedimento.value) return (BkNotification.Toast(impedimento.value), terminar(false))

      // Captured before the write, as another finish may be waiting by the time the reply arrives.
      const sigueEsperando = mientrasEspere()
      const idPale = pale.value?.Id_NumeroSerie ?? 0
      const aceptada = await erp.writeAction(
        () => callUpdateOriginDataOfAssignedBoxXSerialNumber(paraGuardar(origenes.value), idPale),
        {
          preloader: t('production.assignOriginData.update.preloaderText'),
          cancellable: true,
          onRefused: () => BkNotification.Failure(t('production.assignOriginData.update.errorToastText')),
          tellFailure: toastConnectionFailed,
        },
      )
      if (aceptada) BkNotification.Toast(t('production.assignOriginData.update.successToastText'))
      // The finish goes on only if the write was accepted and not cancelled. If another finish
      // waits by now, it is left unanswered.
      if (sigueEsperando()) terminar(!!aceptada && !erp.isCancelled())
    })

  // Writing to `abierto` gives the finish up whatever the value, true included; `asignar` is what
  // opens it.
  return {
    abierto: computed({ get: () => !!responder.value, set: () => terminar(false) }),
    pale,
    idPunto,
    origenes,
    cargaFallida,
    envases,
    objetivo,
    paleCompleto,
    impedimento,
    asignar,
    cargar,
    anadir,
    leerPale,
    confirmar,
  }
}
