import type { ConId } from '@tillora/common/entidad'
import type { TipoDocumento } from '@tillora/common/enums'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { computed, onScopeDispose, ref, watch } from 'vue'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { useErpCall, type ReadOptions, type Subject } from '@/composables/useErpCall'
import { usePage } from '@/js/common/pageStack'
import { CommonController } from '@/js/controllers/CommonController'
import { t } from '@/js/i18n'
import type { IdDocumento } from '@/js/services/warehouse/locationLists'
import { callUbicacionByBarcode } from '@/js/services/warehouse/stock'
import { useCommercialisationStore } from '@/js/stores/commercialisation'
import { notifyReadingError } from '@/js/utils/notifyReadingError'

type Store = ReturnType<typeof useCommercialisationStore>
export type StaleFlag = 'ResetFrmLocation' | 'ResetFrmLocationSales'

/** What put-away and picking differ in. */
interface Side<Lista, Origen> {
  flag: StaleFlag
  twinPath: string
  detailsPath: string
  /** The `tipoDocumento` that the list is asked for with, by kind of code. Other kinds go to the twin. */
  tipos: Partial<Record<TipoDocumento, number>>
  /** The kind of document that is looked up before its list. `isUsable` tells the user why not. */
  origen: {
    kind: TipoDocumento
    find: (id: IdDocumento) => Promise<Origen[]>
    isUsable: (origen?: Origen) => boolean
  }
  load: (id: IdDocumento, tipoDocumento: number) => Promise<Lista[]>
  /** Takes a loaded list, or tells the user why not. */
  show: (lista: Lista | undefined, isReload: boolean) => boolean
  clear: () => void
  subject: () => Subject | undefined
  linesAt: (ubicacion: Ubicacion) => NonNullable<Store['locationsArticlesSelected']>
  /** Tells the user why not. */
  mayOpen?: (ubicacion: Ubicacion) => boolean
}

interface DocumentRead {
  kind: TipoDocumento
  tipoDocumento: number
  id: IdDocumento
  isOrigenChecked?: boolean
}

/** Reads a document's code, keeps its list up to date, and opens its locations. */
export function useDocumentIndex<Lista, Origen extends ConId>(side: Side<Lista, Origen>) {
  const store = useCommercialisationStore()
  const { stack, isActive } = usePage()
  const erp = useErpCall({ subject: side.subject, reload: () => reload(true) })
  const { inTurn, dropWaiting } = useReadingQueue()
  const loading = ref<symbol>()
  let current: DocumentRead | undefined
  watch(isActive, active => {
    if (!active) return
    store.filterText ||= store.filterAside
    store.filterAside = ''
  })

  function dropDocument() {
    current = loading.value = undefined
    store.filterAside = ''
    erp.forget('document')
    erp.forget('location')
    store.locationSelected = store.locationsArticlesSelected = null
    store[side.flag] = false
    side.clear()
  }

  async function load(document: DocumentRead, isReload: boolean) {
    const options: ReadOptions = {
      latest: 'document',
      preloader: isReload && t('locationLists.loading'),
      backText: t('common.updatingInformation'),
    }
    if (document.kind === side.origen.kind && !document.isOrigenChecked) {
      const found = await erp.read(() => side.origen.find(document.id), options)
      if (!found) return false
      if (!side.origen.isUsable(found[0])) {
        dropDocument()
        return false
      }
      Object.assign(document, { id: found[0]?.Id, isOrigenChecked: true })
    }
    const listas = await erp.read(() => side.load(document.id, document.tipoDocumento), options)
    return !!listas && side.show(listas[0], isReload)
  }

  async function readDocument(barCode: string) {
    const kind = CommonController.DeterminateBarCodeType(barCode)
    const id = CommonController.DocumentIdOf(barCode)
    if (!id) return notifyReadingError(t('locationLists.wrongCode'))
    const tipoDocumento = side.tipos[kind]
    if (tipoDocumento === undefined) return stack.replace(side.twinPath, { barCode })

    dropDocument()
    const turn = (loading.value = Symbol())
    current = { kind, tipoDocumento, id }
    await load(current, false)
    if (loading.value === turn) loading.value = undefined
  }

  /**
   * Whether the figures are fresh. The flag stays up until the newest reload has succeeded.
   * After a refusal or a write whose outcome is unknown here, the document may be served by now.
   */
  async function reload(mayBeServed = false) {
    if (!current) return false
    if (mayBeServed) current.isOrigenChecked = false
    store[side.flag] = true
    if (!(await load(current, true))) return false
    store.locationsArticlesSelected = store.locationSelected && side.linesAt(store.locationSelected)
    store[side.flag] = false
    return true
  }

  async function openLocation(ubicacion: Ubicacion, filterText = store.filterText) {
    if (side.mayOpen?.(ubicacion) === false) return
    if (filterText !== store.filterText) store.filterAside = store.filterText
    store.filterText = filterText
    store.locationSelected = ubicacion
    store.locationsArticlesSelected = side.linesAt(ubicacion)
    await stack.open(side.detailsPath, { reload })
  }

  async function readLocation(codigo: string) {
    const found = await erp.read(() => callUbicacionByBarcode(codigo), {
      latest: 'location',
      stillWanted: () => isActive.value,
    })
    // What was looked for before would hide what else lies here.
    if (found?.[0]) await openLocation(found[0], '')
    else if (found) notifyReadingError(t('locationLists.wrongLocationCode'))
  }

  /** Whether a code is of a document or a location depends on the outcome of the reading before. */
  const readCode = inTurn(async codigo => {
    await (side.subject() ? readLocation(codigo) : readDocument(codigo))
    if (!isActive.value) dropWaiting()
  }, 'document')

  dropDocument()
  onScopeDispose(dropDocument)

  return {
    erp,
    isLoading: computed(() => !!loading.value),
    /** The document whose list is shown. */
    documentRead: () => current,
    readDocument,
    dropDocument,
    reload,
    readCode,
    openLocation,
  }
}
