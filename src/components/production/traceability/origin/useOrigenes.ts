import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import type { ConId } from '@tillora/common/entidad'
import { computed, nextTick, onScopeDispose, ref, shallowRef } from 'vue'
import { connectionText, tellStillWaiting, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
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
  /** Counts the boxes again: they may be read on another device. */
  recount: () => Promise<unknown>
}

/** Gives whether the ERP has accepted them. */
export type SaveOrigenes = (origenes: Origen[], pale: PaleConfeccionado) => Promise<boolean>

/** The finish that waits. */
interface Asker {
  save: SaveOrigenes
  answer: (pale?: PaleConfeccionado) => void
  isSaving?: boolean
}

/** The origins of one pallet, from the moment that its finish asks for them until they are saved or given up. */
export function useOrigenes(content: PaleContent) {
  const store = useTraceabilityStore()
  const asker = shallowRef<Asker>()
  /** Undefined until the ERP has told. */
  const pale = shallowRef<PaleConfeccionado | null>()
  const { read, readAction } = useErpCall()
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
  function assign(save: SaveOrigenes) {
    close()
    store.datosOrigenPale = null
    pale.value = undefined
    idPunto.value = store.puntoDePaletizadoSeleccionado?.Id ?? 0
    const saved = new Promise<PaleConfeccionado | undefined>(
      resolve => (asker.value = { save, answer: resolve }),
    )
    void load()
    return saved
  }

  /** Gives the finish up, unless the origins are on their way: then it goes on without the form. */
  function close() {
    if (!asker.value?.isSaving) asker.value?.answer()
    asker.value = undefined
  }
  onScopeDispose(close)

  /** For replies: whether the finish that asked is still the one that waits. */
  function whileWaiting(waiting = asker.value) {
    return () => asker.value === waiting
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
      mayBeNone: false,
      onRefused(refusal) {
        fail()
        toastRefusal(refusal)
      },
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
      tellFailure: error => notifyReadingError(connectionText(error)),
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

  /** What the ERP has not accepted stays, to be put right and sent again. */
  async function save() {
    const [asking, shown] = [asker.value, pale.value]
    if (!asking) return
    if (asking.isSaving) return tellStillWaiting()
    if (obstacle.value && shown) {
      await content.recount()
      await nextTick()
      if (asker.value !== asking) return
    }
    if (obstacle.value || !shown) return BkNotification.Failure(obstacle.value)

    asking.isSaving = true
    const isSaved = await asking.save(toSave(origenes.value), shown)
    asking.isSaving = false
    const isOpen = asker.value === asking
    if (isOpen && !isSaved) return
    if (isOpen) asker.value = undefined
    asking.answer(isSaved ? shown : undefined)
  }

  return {
    opened: computed({ get: () => !!asker.value, set: close }),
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
