import type { MasterRows } from '@tillora/common/contracts/masterData'
import { Dexie, type Table } from 'dexie'
import { CONTRACTS_DATABASE } from '@/js/common/constants'
import { logError } from '@/js/utils/log'
import { isMoved, pictureFiles, withFiles } from './pictures'
import type { Contract, Crop, Farmer, Field, New } from './rows'

/** The table of each list of the download. */
export const MASTER_TABLES = {
  DataComplementary: 'dcs',
  OwnershipTypes: 'ownershipTypes',
  QualityProtocols: 'qprotocols',
  Campaigns: 'campaign',
  Varieties: 'varieties',
  Countries: 'countries',
  FamiliesOfVarieties: 'familiesOfVarieties',
  WayToPay: 'wayToPay',
  Retention: 'retention',
  Business: 'business',
  VatRate: 'vatRate',
  Zones: 'zones',
} as const satisfies Record<keyof MasterRows, string>

export type MasterTable = (typeof MASTER_TABLES)[keyof MasterRows]
export type MasterRow = { [Kind in keyof MasterRows as (typeof MASTER_TABLES)[Kind]]: MasterRows[Kind] }

export const ENTITY_TABLES = ['farmers', 'fields', 'crops', 'contracts']

/** Opens with the first use, and again after a deletion. */
export const Database = new Dexie(CONTRACTS_DATABASE) as Dexie & {
  farmers: Table<Farmer, number, New<Farmer>>
  fields: Table<Field, number, New<Field>>
  crops: Table<Crop, number, New<Crop>>
  contracts: Table<Contract, number, New<Contract>>
}

// Earlier versions differ only by fewer tables and by other indexes, so they need no upgrade of their own.
// Only what is queried has an index: one on `images` would store every photo twice.
Database.version(4).stores({
  farmers: '++id, code, sync_status',
  fields: '++id, id_external, code, farmer, sync_status',
  crops: '++id, id_external, field, sync_status',
  contracts: '++id, id_external, field, sync_status',
  ...Object.fromEntries(Object.values(MASTER_TABLES).map(table => [table, 'id'])),
  dcs: 'code, entity',
  config: 'code',
})

Database.use(pictureFiles)

const AFTER_FIRST_PAGES_MS = 5000

/**
 * Contracts that an earlier version has stored with their photos as text. Each is moved by itself, and one that cannot
 * be keeps its text. A database that has been deleted meanwhile must not open again for this.
 */
async function movePictures() {
  const { contracts } = Database
  const ids = Database.isOpen() ? await contracts.toCollection().primaryKeys() : []
  for (const id of ids)
    if (Database.isOpen())
      await Database.transaction('rw', contracts, async () => {
        const row = await contracts.get(id)
        const moved = row && withFiles(row)
        if (moved && isMoved(row, moved)) await contracts.put(moved)
      }).catch(logError)
}

Database.on('ready', () => void setTimeout(() => movePictures().catch(logError), AFTER_FIRST_PAGES_MS))
