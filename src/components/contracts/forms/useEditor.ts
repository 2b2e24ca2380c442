import { computed, onMounted, ref, shallowRef } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { LocalRefusal } from '@/js/services/contracts/entityService'
import { logError } from '@/js/utils/log'

/** Whether a write to the device's database has succeeded. If not, the user has been told. */
export async function tryWrite(write: () => Promise<unknown>) {
  try {
    await write()
    return true
  } catch (error) {
    logError(error)
    if (error instanceof LocalRefusal) BkNotification.Alert(error.message, t('common.error'))
    else BkNotification.Alert(t('common.error'), error instanceof Error ? error.message : String(error))
    return false
  }
}

/** A list that cannot be read leaves its picker empty. */
export async function readList<Row>(read: () => Promise<Row[]>) {
  return (await read().catch(logError)) ?? []
}

export function useList<Row>(read: () => Promise<Row[]>) {
  const rows = shallowRef<Row[]>([])
  void readList(read).then(loaded => (rows.value = loaded))
  return rows
}

/**
 * The frame of an editor. Nothing can be saved until `load` has found all that it needs, or an empty form would
 * go over the stored record; without it the page is left. `entered` is what the form holds: while that is
 * as it was loaded there is nothing to store.
 */
export function useEditor(
  load: () => Promise<boolean> = async () => true,
  entered = (): unknown => undefined,
) {
  const { leave, isActive } = usePage()
  const isLoaded = ref(false)
  const isSaving = ref(false)
  const textOfEntered = () => JSON.stringify(entered())
  let loaded: string | undefined
  const canSave = computed(() => isLoaded.value && !isSaving.value)

  onMounted(async () => {
    isLoaded.value = !!(await load().catch(logError))
    loaded = textOfEntered()
    if (isLoaded.value) return
    BkNotification.Failure(t('contracts.recordIsGone'))
    await leave()
  })

  /** Once: after a success the page only leaves. */
  async function store(write: () => Promise<unknown>, goOn = leave) {
    if (!canSave.value) return
    isSaving.value = true
    const isUntouched = loaded !== undefined && loaded === textOfEntered()
    if (!isUntouched && !(await tryWrite(write))) isSaving.value = false
    else if (isActive.value) await goOn()
  }

  return { isLoaded, canSave, store }
}
