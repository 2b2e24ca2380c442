/*
 * Turns complementary data from a record by code into the ERP's list of entries and back. Missing
 * data becomes empty, and the last entry of a repeated code wins.
 */
import type { DcBody } from '@tillora/common/contracts/entities'
import type { DcEntry } from '@tillora/common/contracts/masterData'
import type { Dcs } from '@/js/repositories/contracts/rows'

export type WithDcs<Record> = Record & { dcs?: DcEntry[] }

export const mapDcsToERP = (dcs?: Dcs): DcBody[] =>
  Object.entries(dcs ?? {}).map(([Code, Value]) => ({ Code, Value }))

export const mapERPDcsToLocal = (entries: DcEntry[] = []): Dcs =>
  Object.fromEntries(entries.map(({ code, value }) => [code, value]))
