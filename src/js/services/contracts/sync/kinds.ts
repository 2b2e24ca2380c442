import { ContractState } from '@tillora/common/contracts/entities'
import type { Table } from 'dexie'
import { dayOf } from '@/js/mappers/contracts/contract'
import { Database } from '@/js/repositories/contracts/Database'
import {
  farmersOf,
  hasErpId,
  isPending,
  type Contract,
  type Crop,
  type Farmer,
  type Field,
  type New,
  type Row,
} from '@/js/repositories/contracts/rows'
import { isCropInErp } from '../Crops'

/** How the rows of one table are told to be the ERP's records. */
export interface Kind<Stored extends Row> {
  table: Table<Stored, number, New<Stored>>
  isInErp(row: Stored): boolean
  /** Among these members is the ERP's name for a row; they are all that a download adds to a pending one. */
  identity: (keyof New<Stored> & string)[]
  /** Under which the row of an arriving record may be found, the surest first. */
  keys(row: New<Stored>): unknown[]
  /** Chooses among several rows of one key. */
  choose?(rows: Stored[], record: New<Stored>, sameKey: New<Stored>[]): Stored | undefined
  /** The ERP takes no more changes of such a record. */
  isFinal?(row: New<Stored>): boolean
  /** What a new row is known by when its first save got no answer. It is sent under the first of them. */
  traits(row: New<Stored>): unknown[][]
}

const plain = (text?: string) => text?.trim().toUpperCase()

/** Tells sisters apart: one taken for the other would be lost, and the other sent twice. */
const nameAndSize = ({ name, surface }: New<Field> | New<Crop>) => [plain(name), Math.round(surface)]

export const companyOf = (farmer: New<Farmer>) => farmer.CompanyProvider?.business

/** However it was typed. */
export const identifierOf = (farmer: New<Farmer>) => plain(farmer.identifier)?.replace(/[\s.-]/g, '')

export const farmers: Kind<Farmer> = {
  table: Database.farmers,
  isInErp: farmer => !!farmer.code,
  identity: ['code'],
  keys: farmer => [farmer.code],
  // A supplier has a record for each company. One whose company changed takes a row that no other claims.
  choose: (rows, record, sameKey) =>
    rows.find(row => companyOf(row) === companyOf(record)) ??
    rows.find(row => !sameKey.some(other => companyOf(other) === companyOf(row))),
  traits: farmer => [[identifierOf(farmer)]],
}

export const fields: Kind<Field> = {
  table: Database.fields,
  isInErp: hasErpId,
  identity: ['id_external', 'code', 'erpCode'],
  // The code of a pending field is only the user's wish.
  keys: field => [field.id_external, !isPending(field) && field.code && `code ${field.code}`],
  // The code alone may be a colleague's new field. The ERP numbers those that are sent without one.
  traits: field =>
    farmersOf(field).flatMap(owner => [
      ...(field.code ? [[owner, plain(field.code), ...nameAndSize(field)]] : []),
      [owner, ...nameAndSize(field)],
    ]),
}

export const crops: Kind<Crop> = {
  table: Database.crops,
  isInErp: isCropInErp,
  identity: ['id_external', 'code'],
  keys: crop => [crop.id_external],
  traits: crop => [[crop.field, crop.variety || '', dayOf(crop.plantationDate), ...nameAndSize(crop)]],
}

export const contracts: Kind<Contract> = {
  table: Database.contracts,
  isInErp: hasErpId,
  identity: ['id_external'],
  keys: contract => [contract.id_external],
  isFinal: ({ state }) => state === ContractState.Firm,
  traits: ({ field, startDate, endDate, lines }) => [
    [
      field,
      startDate,
      endDate,
      ...lines
        .toSorted((a, b) => a.variety - b.variety || a.quantity - b.quantity || a.amount - b.amount)
        .flatMap(line => [line.variety, line.quantity, line.amount]),
    ],
  ],
}
