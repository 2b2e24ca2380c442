import { ContractState } from '@tillora/common/contracts/entities'
import type { Table } from 'dexie'
import { t } from '@/js/i18n'
import { dayOf } from '@/js/mappers/contracts/contract'
import { surfaceUnit } from '@/js/mappers/contracts/surface'
import { Database } from '@/js/repositories/contracts/Database'
import {
  farmersOf,
  hasErpId,
  isPending,
  type Contract,
  type ContractLine,
  type Crop,
  type Dcs,
  type Farmer,
  type Field,
  type New,
  type Row,
} from '@/js/repositories/contracts/rows'
import { formatDate } from '@/js/utils/date'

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
  /** How many rows that the ERP has sent again are read and written together; all, if missing. */
  atOnce?: number
  /** The ERP takes no more changes of such a record. */
  isFinal?(row: New<Stored>): boolean
  /** What a new row is known by when its first save got no answer. It is sent under the first of them. */
  traits(row: New<Stored>): unknown[][]
  /** Whether a record may be that new row, corrected in the ERP since. The surest first. */
  likeness?: ((row: New<Stored>, record: New<Stored>) => boolean)[]
  /** What an upload would put over the ERP's own: members, or flat lists. */
  figures(row: New<Stored>): unknown[]
  /** The same for a reader, as far as a few words can say it. */
  describe(row: New<Stored>): (string | false | undefined)[]
}

function surfaceText(stored: number) {
  const { unit, textOf } = surfaceUnit()
  return `${textOf(stored)} ${unit}`
}

const dayText = (date?: string) => formatDate(date, 'DD/MM/YYYY')

const plain = (text?: string) => text?.trim().toUpperCase()

/** Tells sisters apart: one taken for the other would be lost, and the other sent twice. */
const nameAndSize = ({ name, surface }: New<Field> | New<Crop>) => [plain(name), Math.round(surface)]

const isLikeNamed = (row: New<Field> | New<Crop>, record: New<Field> | New<Crop>) =>
  plain(row.name) === plain(record.name) || Math.round(row.surface) === Math.round(record.surface)

const isOfSameOwner = (row: New<Field>, record: New<Field>) =>
  farmersOf(row).some(owner => farmersOf(record).includes(owner))

const dcsOf = (dcs?: Dcs) =>
  dcs &&
  Object.entries(dcs)
    .flatMap(([code, value]) => (value ? `${code} ${value}` : []))
    .sort()

export const companyOf = (farmer: New<Farmer>) => farmer.CompanyProvider?.business

/** The DNI, however it was typed. "PENDIENTE", "0" or "11111111H" is none: several farmers may have it. */
export function identifierOf(farmer: New<Farmer>) {
  const identifier = plain(farmer.identifier)?.replace(/[\s.-]/g, '') ?? ''
  const digits = identifier.replace(/\D/g, '')
  return digits.length > 5 && new Set(digits).size > 1 ? identifier : ''
}

export const farmers: Kind<Farmer> = {
  table: Database.farmers,
  isInErp: farmer => !!farmer.code,
  identity: ['code'],
  keys: farmer => [farmer.code],
  // A supplier has a record for each company. One whose company changed takes a row that no other claims.
  choose: (rows, record, sameKey) =>
    rows.find(row => companyOf(row) === companyOf(record)) ??
    rows.find(row => !sameKey.some(other => companyOf(other) === companyOf(row))),
  traits: farmer => [[identifierOf(farmer) || plain(farmer.name)]],
  figures(farmer) {
    const { name, country, email, phone, address, CompanyProvider: terms, dcs } = farmer
    const person = [name, identifierOf(farmer), country, email, phone]
    const home = [address?.name, address?.type, address?.name2, address?.country]
    const company = [terms?.business, terms?.VATRate, terms?.retention, terms?.wayToPay]
    return [...person, ...home, ...company, dcsOf(dcs)]
  },
  describe: ({ name, identifier, phone, email, address }) => [name, identifier, phone, email, address?.name2],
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
  likeness: [
    (row, record) => isOfSameOwner(row, record) && !!row.code && plain(row.code) === plain(record.code),
    (row, record) => isOfSameOwner(row, record) && isLikeNamed(row, record),
  ],
  figures({ farmer, code, name, surface, ownershipType, Zone, geoJSON, dcs }) {
    const outline = geoJSON && (geoJSON.features?.[0]?.geometry.coordinates.join() ?? '')
    // A field that is sent without a code gets the ERP's.
    return [farmer, code || undefined, name, surface, ownershipType, Zone, outline, dcsOf(dcs)]
  },
  describe: field => [field.code, field.name, surfaceText(field.surface)],
}

export const crops: Kind<Crop> = {
  table: Database.crops,
  // Between its upload and the next download a crop has only an `id_external`.
  isInErp: crop => !!(crop.id_external || crop.code),
  identity: ['id_external', 'code'],
  keys: crop => [crop.id_external],
  traits: crop => [[crop.field, crop.variety || '', dayOf(crop.plantationDate), ...nameAndSize(crop)]],
  likeness: [
    (row, record) => row.field === record.field && isLikeNamed(row, record),
    (row, record) => row.field === record.field && row.variety === record.variety,
  ],
  figures({ field, name, surface, variety, plantationDate, dcs }) {
    return [field, name, surface, variety, dayOf(plantationDate), dcsOf(dcs)]
  },
  describe: ({ name, varietyName, surface, plantationDate }) => [
    varietyName,
    name,
    surfaceText(surface),
    dayText(plantationDate),
  ],
}

const inOrder = (lines: ContractLine[]) =>
  lines.toSorted((a, b) => a.variety - b.variety || a.quantity - b.quantity || a.amount - b.amount)

export const contracts: Kind<Contract> = {
  table: Database.contracts,
  isInErp: hasErpId,
  identity: ['id_external'],
  keys: contract => [contract.id_external],
  atOnce: 10, // Each has its photos.
  isFinal: ({ state }) => state === ContractState.Firm,
  traits: ({ field, startDate, endDate, lines }) => [
    [
      field,
      startDate,
      endDate,
      ...inOrder(lines).flatMap(line => [line.variety, line.quantity, line.amount]),
    ],
  ],
  likeness: [
    (row, { field, lines }) =>
      row.field === field && row.lines.some(own => lines.some(({ variety }) => variety === own.variety)),
    (row, { field, startDate, endDate }) =>
      row.field === field && row.startDate === startDate && row.endDate === endDate,
  ],
  figures({ field, startDate, endDate, lines, signed, signature, images }) {
    const goods = inOrder(lines).flatMap(({ variety, quantity, amount }) => [variety, quantity, amount])
    const dcs = inOrder(lines).flatMap(line => dcsOf(line.dcs) ?? [])
    return [field, startDate, endDate, !!(signed || signature), images?.length, goods, dcs]
  },
  describe: ({ startDate, endDate, lines, signed, signature, images }) => [
    `${dayText(startDate)} - ${dayText(endDate)}`,
    ...lines.map(
      ({ varietyName, quantity, amount }) => `${varietyName} ${quantity} ${t('common.kg')}, ${amount} €`,
    ),
    !!(signed || signature) && t('contracts.sync.signed'),
    !!images?.length && t('contracts.sync.photos', images.length),
  ],
}
