/*
 * Brings the ERP's master data lists into their local tables. The request carries the keys held
 * for each list and the last version; the reply gives rows to add and rows to remove, list by
 * list. Tables are written side by side, and a failure in one is logged without stopping the
 * others.
 */
import {
  DcDataType,
  MasterData as Kind,
  type MasterChanges,
  type Versions,
} from '@tillora/common/contracts/masterData'
import { objectEntries } from '@tillora/common/objects'
import { webStorage } from '@tillora/common/storage/webStorage'
import { watchSession } from '@/js/common/session'
import { MASTER_TABLES } from '@/js/repositories/contracts/Database'
import { useContractsStore } from '@/js/stores/contracts'
import { logError, redact } from '@/js/utils/log'
import { MasterData } from '../MasterData'
import { getMasterData } from '../operations'
import { storedVersion } from './storedVersion'

const LISTS = objectEntries(MASTER_TABLES)

async function getMasterDataVersioning() {
  const versions: Versions = {}
  // The keys go as one text for each list, such as "3,7,9"; an empty table gives an empty text.
  for (const [list, table] of LISTS) versions[Kind[list]] = (await MasterData.getAllPrimaryKeys(table)).join()
  return versions
}

async function handleMasterData(changes: MasterChanges) {
  const { NewData, DataComplementaryList } = changes.DataComplementary
  // A definition of type List gets the entries that share its code, or an empty array if there are
  // none. It is changed in place inside `changes`, so this comes before the tables are written
  // from there.
  for (const definition of NewData ?? [])
    if (definition.dataType === DcDataType.List)
      definition.values = (DataComplementaryList ?? []).filter(({ code }) => code === definition.code)

  if (changes.MaxVersion) {
    webStorage.setItem('maxVersion', changes.MaxVersion)
    useContractsStore().lastSyncMasterData = String(new Date())
  }

  // A row that fails is missing from the next list of keys, and so the ERP can send it again.
  await Promise.all([
    ...LISTS.map(([list, table]) =>
      MasterData.addMasterData(changes[list].NewData ?? [], table).catch(error =>
        logError(`Error al ejecutar las promesas de guardado en la tabla ${table} error: ${error}`),
      ),
    ),
    ...LISTS.map(([list, table]) =>
      MasterData.removeMasterData(changes[list].RemoveData ?? [], table).catch(logError),
    ),
  ])
}

export async function syncMasterData() {
  const isSameSession = watchSession()
  const versions = await getMasterDataVersioning()
  try {
    const { Tag } = await getMasterData<MasterChanges>(versions, storedVersion('maxVersion', versions))
    if (!isSameSession()) return
    await handleMasterData(Tag!)
    // Asked again because the session may have ended while the rows were being written.
    if (isSameSession()) useContractsStore().hasCome('masterData')
  } catch (error) {
    logError(`master data error: ${redact(error)}`)
  }
}
