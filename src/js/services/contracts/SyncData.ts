import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { Database } from '@/js/repositories/contracts/Database'
import { hasErpId, SyncStatus } from '@/js/repositories/contracts/rows'
import { useContractsStore } from '@/js/stores/contracts'
import { logError, redact } from '@/js/utils/log'
import { Contracts } from './Contracts'
import { Crops } from './Crops'
import { Farmers } from './Farmers'
import { Fields } from './Fields'
import { getInitialConfig } from './initialConfig'
import { syncEntitiesData } from './sync/downloadEntities'
import { syncMasterData } from './sync/downloadMasterData'
import { inTurn } from './sync/inTurn'
import { stopWaiting, watchRun } from './sync/patience'
import { beginRun } from './sync/sweep'
import { syncPendingContracts, syncPendingCrops, syncPendingFarmers, syncPendingFields } from './sync/uploads'

const task = <const Key, Item>(
  key: Key,
  name: () => string,
  items: Item[],
  route: string,
  { settle }: Pick<typeof Contracts, 'settle'>,
) => ({
  key,
  /** In the language of the moment. */
  get name() {
    return name()
  },
  status: (items.length ? 'ko' : 'ok') as 'ko' | 'ok' | 'sync',
  items,
  route,
  settle,
})

const GetTasksSync = async () => [
  task(
    'contracts',
    () => t('contracts.contracts'),
    await Contracts.getAllSyncPending(),
    '/new-contract/',
    Contracts,
  ),
  task('crops', () => t('contracts.crops'), await Crops.getAllSyncPending(), '/new-crop/', Crops),
  task('fields', () => t('contracts.fields'), await Fields.getAllSyncPending(), '/new-field/', Fields),
  task(
    'farmers',
    () => t('common.farmers'),
    await Farmers.getAllSyncPending(),
    '/new-farmer-wizzard/',
    Farmers,
  ),
]

export type SyncTask = Awaited<ReturnType<typeof GetTasksSync>>[number]

async function GetStatusSync() {
  const counts = await Promise.all([Farmers, Fields, Crops, Contracts].map(kind => kind.countSyncPending()))
  return counts.some(Boolean)
}

const isAnyFieldUnnumbered = () => Database.fields.where('code').equals('').and(hasErpId).count()

/** What a new crop needs to know: the codes of the ERP's fields, and which crops it has deleted. */
const isNewsNeededForCrops = async () =>
  (await isAnyFieldUnnumbered()) || (await Crops.isAnyDeletionUnanswered())

/**
 * Deletions go first, as a new crop may need the room of a deleted one. Parents are deleted last, and saved first,
 * since the ERP links by the codes that it gives them.
 */
async function synchronise() {
  const { PendingSave, PendingDelete } = SyncStatus
  const isWanted = watchRun()
  await beginRun()
  // Other tablets change the same records.
  const erpWasAsked = await syncEntitiesData()
  for (const step of [
    () => syncPendingContracts(PendingDelete, erpWasAsked),
    () => syncPendingCrops(PendingDelete, erpWasAsked),
    () => syncPendingFields(PendingDelete, erpWasAsked),
    () => syncPendingFarmers(PendingDelete, erpWasAsked),
    Crops.settleDeletedWithField,
    () => syncPendingFarmers(PendingSave, erpWasAsked),
    // The office may have registered him, and then his fields go to that record.
    async () => (await Farmers.isAnyRefused()) && syncEntitiesData(),
    () => syncPendingFields(PendingSave, erpWasAsked),
    async () => (await isNewsNeededForCrops()) && syncEntitiesData(),
    () => syncPendingCrops(PendingSave, erpWasAsked),
    () => syncPendingContracts(PendingSave, erpWasAsked),
    async () => useContractsStore().missing.includes('configuration') && getInitialConfig(false),
    syncMasterData,
    syncEntitiesData,
  ])
    if (isWanted()) await step()
  await Crops.settleDeletedWithField()
}

interface Run {
  ended: Promise<void>
  isLetGo?: boolean
}
let running: Run | undefined

function startRun() {
  const run: Run = {
    ended: inTurn(synchronise)
      .catch(error => logError(`Error en la sincronización: ${redact(error)}`))
      .finally(() => {
        if (running === run) running = undefined
      }),
  }
  return run
}

/**
 * Never fails: every outcome stands on its row. A second call joins the first, or contracts would go twice. After
 * "Stop waiting" the run goes on by itself, until the next call gives up what still hangs in it.
 */
async function ForceSync(showPreloader: boolean, onLetGo?: () => unknown) {
  if (running?.isLetGo) {
    stopWaiting()
    running = undefined
  }
  const run = (running ??= startRun())
  function letGo(button?: number) {
    if (button === undefined) return
    run.isLetGo = true
    onLetGo?.()
  }
  const closePreloader = showPreloader ? openPreloader(t('contracts.sync.running'), letGo) : undefined
  await run.ended
  closePreloader?.()
}

export const SyncData = { ForceSync, GetTasksSync, GetStatusSync }
