/*
 * Brings the ERP's farmers, fields, crops and contracts into the local tables. The keys held here
 * and the last version go out with the request; the reply is mapped and stored table by table,
 * then what has departed is removed, and only then may the new version be kept. Each table is
 * stored before the next one is mapped, because children find their parents' local ids through
 * maps built from the rows just written. A change of session drops a reply that has not been
 * handled yet.
 */
import type { EntityChanges } from '@tillora/common/contracts/entities'
import { MasterData as Kind, type Versions } from '@tillora/common/contracts/masterData'
import { groupBy } from '@tillora/common/objects'
import { webStorage } from '@tillora/common/storage/webStorage'
import { watchSession } from '@/js/common/session'
import { mapERPContractToLocal } from '@/js/mappers/contracts/contract'
import { mapERPCropToLocal } from '@/js/mappers/contracts/crop'
import { mapERPFarmerToLocal } from '@/js/mappers/contracts/farmer'
import { mapERPFieldToLocal, type KeysByCode } from '@/js/mappers/contracts/field'
import { Database, ENTITY_TABLES } from '@/js/repositories/contracts/Database'
import {
  erpCodeOf,
  hasErpId,
  isDeletionOpen,
  isPerhapsInErp,
  SyncStatus,
  type New,
  type Row,
} from '@/js/repositories/contracts/rows'
import { useContractsStore } from '@/js/stores/contracts'
import { logError, redact } from '@/js/utils/log'
import { Contracts } from '../Contracts'
import { Crops } from '../Crops'
import { Farmers } from '../Farmers'
import { Fields } from '../Fields'
import { getMasterData } from '../operations'
import { joinFarmers } from './joinFarmers'
import * as kinds from './kinds'
import { removeDeparted } from './removeDeparted'
import { forgetDeleted, storeArrivals } from './storeArrivals'
import { storedVersion } from './storedVersion'

/** How many of the records that came are stored. */
export type OnProgress = (stored: number, total: number) => void

const getEntitiesDataVersioning = async (): Promise<Versions> => ({
  [Kind.Farmers]: (await Farmers.getAllPrimaryKeys()).join(),
  [Kind.Fields]: (await Fields.getAllPrimaryKeys()).join(),
  [Kind.Crops]: (await Crops.getAllPrimaryKeys()).join(),
  [Kind.Contracts]: (await Contracts.getAllPrimaryKeys()).join(),
})

/**
 * One code may belong to several rows, so each maps to a list: rows 3 and 8 with code "A" give "A"
 * → [3, 8]. Rows with an empty code are left out, or they would all pass for one parent.
 */
function keysByCode<Stored extends Row>(rows: Stored[], codeOf: (row: Stored) => string): KeysByCode {
  const groups = groupBy(rows.filter(codeOf), codeOf)
  return new Map([...groups].map(([code, same]) => [code, same.map(({ id }) => id)]))
}

/** Parents first, so that those of the same reply are found. False when a record could not be read. */
async function storeEntities(
  { Farmers, Fields, Crops, Contracts }: EntityChanges,
  isAll: boolean,
  onProgress?: OnProgress,
) {
  const total = [Farmers, Fields, Crops, Contracts].reduce(
    (sum, { NewData }) => sum + (NewData?.length ?? 0),
    0,
  )
  let done = 0
  let isWhole = true

  // `readHeld` gives the rows that arrivals are compared with, by default the whole table.
  async function store<Stored extends Row, Record>(
    kind: kinds.Kind<Stored>,
    records: Record[] | null,
    toLocal: (record: Record) => New<Stored> | null,
    readHeld = (_records: New<Stored>[]): Promise<Stored[]> => kind.table.toArray(),
  ) {
    // One unreadable record does not stop the rest: it is logged and skipped, and `isWhole` then
    // keeps the version from moving on. A record mapped to null is skipped too, but without that
    // effect.
    const mapped = (records ?? []).flatMap(record => {
      try {
        return toLocal(record) ?? []
      } catch (error) {
        logError(error)
        isWhole = false
        return []
      }
    })
    if (isAll) await forgetDeleted(kind, mapped)
    await storeArrivals(kind, mapped, readHeld, count => onProgress?.(done + count, total))
    // Counts what came, skipped records included, as `total` does. After 10 farmers of which 2
    // were unreadable, the fields still start at 10.
    done += records?.length ?? 0
  }

  const farmerDcs = groupBy(Farmers.DataComplementary ?? [], entry => entry.farmer)
  await store(kinds.farmers, Farmers.NewData, farmer =>
    mapERPFarmerToLocal({ ...farmer, dcs: farmerDcs.get(farmer.Codigo) }),
  )
  // Has to run between storing the farmers and reading them for `farmersByCode`: it deletes
  // farmers entered here who turn out to be registered, and moves their fields to the registered
  // row.
  await joinFarmers(Farmers)

  const farmersByCode = keysByCode(await Database.farmers.toArray(), farmer => farmer.code)
  const fieldDcs = groupBy(Fields.DataComplementary ?? [], entry => entry.field)
  await store(kinds.fields, Fields.NewData, field =>
    mapERPFieldToLocal({ ...field, dcs: fieldDcs.get(field.Codigo) }, farmersByCode),
  )

  // The fields are read only if a crop or contract needs them, and after the new ones are stored,
  // so that children of a field in the same reply find it.
  const hasChildren = Crops.NewData?.length || Contracts.NewData?.length
  const fieldsByCode = keysByCode(
    hasChildren ? (await Database.fields.toArray()).filter(hasErpId) : [],
    erpCodeOf,
  )
  const cropDcs = groupBy(Crops.DataComplementary ?? [], entry => entry.crop)
  await store(kinds.crops, Crops.NewData, crop =>
    mapERPCropToLocal({ ...crop, dcs: cropDcs.get(crop.code) }, fieldsByCode),
  )

  const lineDcs = groupBy(Contracts.DataComplementary ?? [], entry => entry.line)
  // Complementary data is tied to a line by the line's `id_external`, and the line to its contract
  // by `idContract`. A contract without lines gets an empty list.
  const linesOf = groupBy(
    (Contracts.NewDataLines ?? []).map(line => ({ ...line, dcs: lineDcs.get(line.id_external) })),
    line => line.idContract,
  )
  await store(
    kinds.contracts,
    Contracts.NewData,
    contract =>
      mapERPContractToLocal({ ...contract, lines: linesOf.get(contract.id_external) ?? [] }, fieldsByCode),
    // Not the whole table, with all its photos.
    records =>
      Database.contracts
        .where('id_external')
        .anyOf(records.flatMap(({ id_external }) => id_external || []))
        .or('sync_status')
        .above(SyncStatus.Synced)
        .toArray(),
  )
  return isWhole
}

/**
 * Tests only rows that are not synced, over all entity tables; one match is enough.
 */
async function isAny(test: (row: Row) => boolean) {
  const counts = ENTITY_TABLES.map(table =>
    Database.table<Row>(table).where('sync_status').notEqual(SyncStatus.Synced).and(test).count(),
  )
  return (await Promise.all(counts)).some(Boolean)
}

async function handleEntitiesData(changes: EntityChanges, isAll: boolean, onProgress?: OnProgress) {
  const isWhole = await storeEntities(changes, isAll, onProgress)
  await removeDeparted(changes)
  // Returning here leaves the old version in place, so the next download asks from there again and
  // gets another chance at the record that failed.
  if (!isWhole || !changes.MaxVersion) return
  // Such a record must come again, to tell whether the ERP still has it.
  if (!(await isAny(isPerhapsInErp))) webStorage.setItem('maxVersionEntities', changes.MaxVersion)
  useContractsStore().lastSyncEntities = String(new Date())
}

/** Whether the ERP's records have come and are stored. */
export async function syncEntitiesData(onProgress?: OnProgress) {
  const isSameSession = watchSession()
  const versions = await getEntitiesDataVersioning()
  const lastVersion = storedVersion('maxVersionEntities', versions)
  // Without a version the ERP sends all that it has.
  const version = (await isAny(isDeletionOpen)) ? '' : lastVersion
  try {
    const { Tag } = await getMasterData<EntityChanges>(versions, version)
    // After a sign-out the reply belongs to the earlier session and must not reach the tables.
    if (!isSameSession()) return false
    // `!version` means that everything was asked for, be it for want of a stored version or
    // because a deletion is open.
    await handleEntitiesData(Tag!, !version, onProgress)
    if (isSameSession()) useContractsStore().hasCome('entities') // Storing them takes a while.
    return true
  } catch (error) {
    logError(`entities data error: ${redact(error)}`)
    return false
  }
}
