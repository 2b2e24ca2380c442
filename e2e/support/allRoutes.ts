import { readdirSync } from 'node:fs'
import type { PageRoute } from '@/js/common/pageStack'

const AREAS = new URL('../../src/js/router/areas/', import.meta.url)
const tables = await Promise.all(readdirSync(AREAS).map(file => import(new URL(file, AREAS).href)))

/** The home and the tables of all areas, read without the bundler. */
export const routes: Omit<PageRoute, 'page'>[] = [{ path: '/' }, ...tables.flatMap(table => table.default)]

/** Pages that leave at once without a record of the contracts database, and the props that name one. */
export const ON_A_CONTRACTS_RECORD: Record<string, Record<string, number> | undefined> = {
  '/farmers/:farmerID': {},
  '/new-crop/': { fieldId: 1 },
  '/new-contract/': { fieldId: 1 },
}

/** Pages that go back when they cannot load. */
export const LEAVE_ON_FAILURE = [
  '/alhondiga/auctions/frmAuctions',
  '/common/reports/frmReports',
  '/repairs/repairParts',
]

/** Opened alone they go back in any case: the page before them chooses their worker, their line or their batch. */
export const LEAVE_WHEN_ALONE = [
  '/production/traceability/palletizing/FrmFamilyPreparationTemplatesModels',
  '/repairs/repairParts/details',
  '/production/countBoxPerWorker/FrmCountBoxPerWorkerLines',
]
