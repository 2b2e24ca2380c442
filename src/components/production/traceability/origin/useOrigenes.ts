import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import type { ConId } from '@tillora/common/entidad'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { toastConnectionFailed, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callUpdateOriginDataOfAssignedBoxXSerialNumber } from '@/js/services/traceability/paletizado/datosOrigen'
import {
  callExistenciasXPaleParaJSON,
  callNumeroSerieOrigenXArticuloElaborado,
} from '@/js/services/traceability/procedimientos/datosOrigen'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { notifyReadingError } from '@/js/utils/notifyReadingError'
import { readPaleEnCurso } from '../readPaleEnCurso'
import { countEnvases, numeroSerieOf, toSave, asLoaded, type Origen } from './origenes'

export interface PaleContent {
  /** The boxes read into the pallet. */
  articulosAsignados: number
  /** The containers that it takes; 0 when that is not known. */
  totalEnvases: number
  productoPaleEnCurso: ConId | null
}

/** The origins of one pallet, from the moment that its finish asks for them until they are saved or given up. */
export function useOrigenes(content: PaleContent) {
  const store = useTraceabilityStore()
  /** Answers the finish that waits. */
  const answer = shallowRef<(idPale?: number) => void>()
  /** Undefined until the ERP has told. */
  const pale = shallowRef<PaleConfeccionado | null>()
  const { read, readAction, operation } = useErpCall({
    subject: () => pale.value && `pale:${pale.value.Id_NumeroSerie}`,
  })
  const idPunto = ref(0)
  const loadFailed = ref(false)

  const origenes = computed(() => store.datosOrigenPale ?? [])
  const envases = computed(() => countEnvases(origenes.value))
  const target = computed(() => content.totalEnvases || content.articulosAsignados)
  const isPaleFull = computed(() => content.articulosAsignados === target.value)
  const obstacle = computed(() => {
    if (!origenes.value.length) return t('production.assignOriginData.info.noBatchToastText')
    if (envases.value !== content.articulosAsignados)
      return t('production.assignOriginData.info.differentPackageQuantityToastText')
    return isPaleFull.value
      ? undefined
      : t('production.assignOriginData.info.differentElaboratedArticleQuantityToastText')
  })

  /** Gives the pallet whose origins were saved, so that its finish may go on. */
  function assign() {
    end()
    store.datosOrigenPale = null
    pale.value = undefined
    idPunto.value = store.puntoDePaletizadoSeleccionado?.Id ?? 0
    const saved = new Promise<number | undefined>(resolve => (answer.value = resolve))
    void load()
    return saved
  }

  function end(idPale?: number) {
    answer.value?.(idPale)
    answer.value = undefined
  }
  onScopeDispose(end)

  /** For replies: whether the finish that asked is still the one that waits. */
  function whileWaiting(waiting = answer.value) {
    return () => answer.value === waiting
  }

  async function load() {
    const fail = () => (loadFailed.value = true)
    const options = {
      preloader: t('common.loading'),
      backText: NOT_CANCELLABLE,
      stillWanted: whileWaiting(),
      tellFailure: fail,
    }
    loadFailed.value = false
    // Not the store's pallet: after a refresh that failed, that may be one which is long finished.
    const inProgress = await readPaleEnCurso({ readAction }, idPunto.value, {
      ...options,
      onRefused: refusal => (fail(), toastRefusal(refusal)),
    })
    if (inProgress === undefined) return
    const rows = inProgress
      ? await read(
          () => callNumeroSerieOrigenXArticuloElaborado(inProgress.Id_NumeroSerie, idPunto.value),
          options,
        )
      : []
    if (!rows) return
    pale.value = inProgress
    store.datosOrigenPale = asLoaded(rows)
  }

  function add(added: Origen[]) {
    if (added.length) store.datosOrigenPale = [...origenes.value, ...added]
  }

  /** False when the operator had better read again. */
  async function readPale(code: string) {
    const idProducto = content.productoPaleEnCurso?.Id ?? 0
    const reply = await read(() => callExistenciasXPaleParaJSON(code, idProducto), {
      preloader: t('codeScanner.info.validatingSerialNumber'),
      backText: t('codeScanner.info.validationCanceled'),
      stillWanted: whileWaiting(),
      tellFailure: () => notifyReadingError(t('common.checkYourConnection')),
    })
    if (!reply) return false

    const [found] = reply
    if (!found) {
      notifyReadingError(t('production.assignOriginData.scanValidation.palletNotFound', { code }))
      return true
    }
    const serialNumber = numeroSerieOf(found)
    if (origenes.value.some(origen => numeroSerieOf(origen) === serialNumber)) {
      notifyReadingError(
        t('production.assignOriginData.scanValidation.palletAlreadyExistsInTheList', { serialNumber }),
      )
      return false
    }
    add([found])
    return true
  }

  /** Ends the step whatever comes of it. */
  const save = () =>
    operation(async erp => {
      if (!answer.value) return
      if (obstacle.value) return (BkNotification.Failure(obstacle.value), end())

      const isStillWaiting = whileWaiting()
      const idPale = pale.value?.Id_NumeroSerie ?? 0
      const accepted = await erp.writeAction(
        () => callUpdateOriginDataOfAssignedBoxXSerialNumber(toSave(origenes.value), idPale),
        {
          preloader: t('production.assignOriginData.update.preloaderText'),
          cancellable: true,
          onRefused: () => BkNotification.Failure(t('production.assignOriginData.update.errorToastText')),
          tellFailure: toastConnectionFailed,
        },
      )
      if (accepted) BkNotification.Toast(t('production.assignOriginData.update.successToastText'))
      if (isStillWaiting()) end(accepted && !erp.isCancelled() ? idPale : undefined)
    })

  return {
    opened: computed({ get: () => !!answer.value, set: () => end() }),
    pale,
    idPunto,
    origenes,
    loadFailed,
    envases,
    target,
    isPaleFull,
    obstacle,
    assign,
    load,
    add,
    readPale,
    save,
  }
}
