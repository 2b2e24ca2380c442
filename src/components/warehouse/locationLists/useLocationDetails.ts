import { useParamRef } from '@tillora/params'
import { shallowRef, watch } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { useErpCall, type Subject } from '@/composables/useErpCall'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { useCommercialisationStore } from '@/js/stores/commercialisation'
import type { Portion } from './PortionField.vue'
import type { StaleFlag } from './useDocumentIndex'

export interface DetailsProps {
  /** The index page's: gives whether the store holds fresh figures. */
  reload?: (mayBeServed?: boolean) => Promise<boolean>
}

interface Options<Row> {
  flag: StaleFlag
  subject: () => Subject | undefined
  /** The same line among those that are shown now. */
  find: (row: Row) => Row | undefined
  /** How much of it can still be entered. */
  leftOf: (row: Row) => number
}

/** For a quantity that goes to another location. `close` ends its entry, if that is what the earlier one was. */
export const countsMove = <Values>(
  what: string,
  values: Values,
  { entry }: Portion,
  close: () => unknown,
) => ({
  as: 'almacen' as const,
  what,
  sent: { what, values },
  entries: [entry],
  onDone: (sent: { what: string }) => sent.what === what && close(),
})

/** Keeps a details page from recording anything on old figures. */
export function useLocationDetails<Row>(props: DetailsProps, { flag, subject, find, leftOf }: Options<Row>) {
  const store = useCommercialisationStore()
  const { isActive } = usePage()
  const reload = async (mayBeServed?: boolean) => !!(await props.reload?.(mayBeServed))
  // After another page's write the index, which stays below, reads the list again.
  const erp = useErpCall({ subject })

  /** The line whose quantity is asked for. Other figures for it close the question, and nothing else does. */
  const selected = shallowRef<Row>()
  watch(
    () => selected.value && find(selected.value),
    now => {
      if (selected.value && (!now || leftOf(now) !== leftOf(selected.value))) selected.value = undefined
    },
  )

  /** A write and the new figures after it. They would close a question that is asked meanwhile, with what is typed there. */
  let recording: Promise<unknown> | undefined

  const { inTurn } = useReadingQueue()

  return {
    erp,
    selected,
    reload,
    /** While a quantity is asked for, the next article has to wait. */
    articleReader: (read: (codigo: string) => unknown) =>
      inTurn(codigo => {
        if (!subject()) return refuseReading(codigo, t('locationLists.noDocument'))
        if (selected.value) return refuseReading(codigo, t('codeScanner.info.closeThisFirst'))
        return read(codigo)
      }, 'article'),
    record: (work: () => Promise<unknown>) => (recording = work()),
    async isFresh() {
      await recording
      return (!store[flag] || (await reload())) && isActive.value
    },
    /** An article is then chosen only by reading its barcode. */
    disallowLocationAdvancement: useParamRef('NoPermitirAvanzarEnGestionUbicacionesAPP'),
  }
}
