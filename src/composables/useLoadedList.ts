import { shallowRef, watch } from 'vue'
import { toastRefusal } from '@/js/common/erp/failures'
import { useErpReads } from './useErpReads'

/** As `LoadedList` takes them. */
export type LoadedRows<Row> = Row[] | 'loading' | 'failed'

/** To be handed on to the reading: the list itself then shows how it went. */
interface LoadOptions {
  preloader: false
  stillWanted: () => boolean
  tellFailure: () => void
  onRefused: typeof toastRefusal
}

/**
 * A list that loads. Its rows stay while it loads again, but not when that fails: they may lack what has just been
 * written. With each new `key` it is another list. `load` gives null while there is nothing to ask for.
 */
export function useLoadedList<Row>(
  load: (
    erp: ReturnType<typeof useErpReads>,
    options: LoadOptions,
  ) => Promise<Row[] | null | undefined> | null | undefined,
  key?: () => unknown,
) {
  const erp = useErpReads()
  const rows = shallowRef<LoadedRows<Row>>('loading')
  const fail = () => void (rows.value = 'failed')
  let lastTurn = 0

  async function reload() {
    const turn = ++lastTurn
    if (rows.value === 'failed' || !rows.value.length) rows.value = 'loading'
    const request = load(erp, {
      preloader: false,
      stillWanted: () => turn === lastTurn,
      tellFailure: fail,
      onRefused(refusal) {
        rows.value = [] // The ERP may also refuse because there is none.
        toastRefusal(refusal)
      },
    })
    const loaded = request ? await request : []
    if (loaded !== undefined && turn === lastTurn) rows.value = loaded ?? []
  }

  /** Without the old rows meanwhile: for those that must not be acted on once something was written. */
  function loadAnew() {
    rows.value = 'loading'
    return reload()
  }
  if (key) watch(key, loadAnew, { immediate: true })

  return { rows, reload, loadAnew }
}
