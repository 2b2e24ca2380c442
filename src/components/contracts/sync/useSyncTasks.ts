/*
 * Builds the list of records waiting to be synchronised and the actions on it. SyncData supplies
 * one task per kind of record, and each row becomes a line carrying its task and the props for its
 * editor. Whatever changes the sync state, a forced retry or a settled conflict, ends in InitPage,
 * which rebuilds the whole list. The lines therefore hold no state of their own and are replaced
 * rather than updated.
 */
import { computed, ref, shallowRef } from 'vue'
import type { SheetOption } from '@/components/common/choices/OptionsSheet.vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { onPageShown, usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { isLive, isPerhapsInErp, SyncStatus, type Row } from '@/js/repositories/contracts/rows'
import type { Settlement } from '@/js/services/contracts/entityService'
import { SyncData, type SyncTask } from '@/js/services/contracts/SyncData'
import { useContractsStore } from '@/js/stores/contracts'
import { formatDate } from '@/js/utils/date'
import { logError } from '@/js/utils/log'
import { tryWrite } from '../forms/useEditor'

export interface PendingLine {
  row: Row
  name: string
  task: SyncTask
  /** For its editor. Missing when the field that it belongs to is gone. */
  props?: Record<string, unknown>
}

function linesOf(task: SyncTask): PendingLine[] {
  switch (task.key) {
    case 'contracts':
      return task.items.map(row => {
        const name = `${row.field?.name ?? ''} · ${formatDate(row.startDate, 'DD/MM/YYYY')}`
        return { row, name, task, props: { contractId: row.id } }
      })
    case 'crops':
      return task.items.map(row => {
        // Without a field the props stay empty, and SelectItem then reports an error instead of
        // opening an editor.
        return { row, name: row.name, task, props: row.field && { cropId: row.id, fieldId: row.field.id } }
      })
    case 'fields':
      return task.items.map(row => {
        return { row, name: row.name, task, props: { farmerId: row.farmer?.id ?? 0, fieldId: row.id } }
      })
    case 'farmers':
      return task.items.map(row => {
        return { row, name: row.name, task, props: { editFarmer: true, farmerEdit: row } }
      })
  }
}

/**
 * The order of the checks matters. An undefined error message means pending, while null or an
 * empty text falls through to the last step, where isLive picks between modified and deleted. So a
 * live row with null reads as modified.
 */
export function stateTextOf(row: Row) {
  if (row.sync_status === SyncStatus.DeletedWithField)
    return t('userConfiguration.contracts.sync.page.contract.status.deleted')
  if (row.sync_error_msg) return row.sync_error_msg
  if (row.sync_error_msg === undefined)
    return t('userConfiguration.contracts.sync.page.contract.status.pending')
  return isLive(row)
    ? t('userConfiguration.contracts.sync.page.contract.status.modified')
    : t('userConfiguration.contracts.sync.page.contract.status.deleted')
}

export function useSyncTasks() {
  const { stack } = usePage()
  const tasksSync = shallowRef<{ name: string; status: SyncTask['status']; items: PendingLine[] }[]>([])
  const loading = ref(true)

  async function InitPage() {
    loading.value = true
    const tasks = await SyncData.GetTasksSync().catch(logError)
    if (!tasks) BkNotification.Failure(t('common.error'))
    tasksSync.value = (tasks ?? []).map(task => ({
      // A getter, so the name is read from the task at each access. The spread in retryAllFailures
      // turns it into a plain value until InitPage builds the list again.
      get name() {
        return task.name
      },
      status: task.status,
      items: linesOf(task),
    }))
    loading.value = false
  }
  onPageShown(InitPage)

  async function retryAllFailures() {
    // A new array, because a shallowRef reacts only to being replaced. With every status at
    // 'sync', canSync is false meanwhile.
    tasksSync.value = tasksSync.value.map(task => ({ ...task, status: 'sync' }))
    await SyncData.ForceSync(true, InitPage)
    await InitPage()
  }

  function SelectItem({ row, task, props }: PendingLine) {
    if (!isLive(row))
      return BkNotification.Alert(t('userConfiguration.contracts.page.selectionAlert.syncPending.text'))
    return props ? stack.open(task.route, props) : BkNotification.Failure(t('common.error'))
  }

  /** For a record that has changed both here and in the ERP. */
  function choicesFor(line: PendingLine): SheetOption[] {
    // The list is loaded again only when tryWrite reports success; otherwise the line stays as it
    // was.
    const settle = async (choice: Settlement) => {
      if (await tryWrite(() => line.task.settle(line.row.id, choice))) await InitPage()
    }
    const another: SheetOption = {
      icon: 'add',
      label: t('contracts.sync.sendBoth'),
      run: () => settle('sendBoth'),
    }
    return [
      { icon: 'download', label: t('contracts.sync.takeErp'), run: () => settle('takeErp') },
      { icon: 'cloud_upload', label: t('contracts.sync.sendOwn'), run: () => settle('sendOwn') },
      ...(isPerhapsInErp(line.row) ? [another] : []),
      { icon: 'edit', label: t('contracts.sync.openOwn'), run: () => SelectItem(line) },
    ]
  }

  const store = useContractsStore()
  // One 'ko' task is enough. An 'ok' task counts only while the store lists something missing.
  const canSync = computed(() =>
    tasksSync.value.some(({ status }) => status === 'ko' || (status === 'ok' && store.missing.length)),
  )
  return { tasksSync, loading, canSync, retryAllFailures, SelectItem, choicesFor }
}
