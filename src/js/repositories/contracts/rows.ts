import { ContractState, type Outline } from '@tillora/common/contracts/entities'
import type { DcValue } from '@tillora/common/contracts/masterData'

/**
 * Where the ERP's record holds against what was done here, it is `Kept`: it shows with the reason until the next
 * synchronisation. What was still to be saved of a deleted field is `DeletedWithField`, until the ERP has deleted or
 * kept that.
 */
export const SyncStatus = {
  Kept: -1,
  Synced: 0,
  PendingSave: 1,
  PendingDelete: 2,
  DeletedWithField: 3,
} as const

/** Complementary data, by the code of their definition. */
export type Dcs = Record<string, DcValue>

export interface Row {
  id: number
  sync_status: number
  /** Missing until the first upload; empty after an accepted one. */
  sync_error_msg?: string
  /** Counts the changes made on the device, so that an upload can tell whether it sent the last one. */
  revision?: number
  /** The revision that the ERP has refused, or failed on. */
  refused?: number
  /** A deletion, a first save or a last one that got no answer: the ERP may hold a record with these traits. */
  unanswered?: { revision?: number; traits: string }
  /** The figures of the ERP's copies that what waits here was made on, or has been sent as. */
  builtOn?: unknown[][]
  /** The ERP's record, when it has become another one meanwhile. The user decides before anything is sent. */
  changedInErp?: Partial<Row>
}

export interface Farmer extends Row {
  /** Empty until the ERP has the farmer. */
  code: string
  name: string
  identifier: string
  country?: string
  email?: string
  phone?: string
  address?: { name?: string; type?: string; name2?: string; country?: string }
  CompanyProvider?: { business?: string; VATRate?: string; retention?: string; wayToPay?: string }
  dcs?: Dcs
}

export interface Field extends Row {
  id_external?: number
  /** Empty until the ERP has numbered the field, where it does so. */
  code: string
  /** The code that the ERP has for the field; `code` differs while a change of it waits. */
  erpCode?: string
  name: string
  surface: number
  farmer: number
  /** Every farmer row with the owner's code. Only the download writes it. */
  farmers?: number[]
  ownershipType: number
  Zone: number
  geoJSON?: Outline | null
  dcs?: Dcs
}

export interface Crop extends Row {
  id_external?: string
  code?: string
  name: string
  surface: number
  field: number
  /** The variety's code. */
  variety: string
  varietyName?: string
  plantationDate: string
  campaign?: number
  protocols?: number[]
  dcs?: Dcs
}

export interface ContractLine {
  id: number
  /** The variety's id. */
  variety: number
  varietyName: string
  quantity: number
  price: number
  priceType: number
  amount: number
  dcs?: Dcs
}

/** Its pictures are data URLs, or files once they are stored. */
export interface Contract<Picture = string | Blob> extends Row {
  id_external?: number
  field: number
  startDate: string
  endDate: string
  /** Once the ERP has refused it, firm no longer counts: see `countsAsFirm`. */
  state?: number
  lines: ContractLine[]
  signed?: boolean
  signature?: Picture
  images?: Picture[]
  sendEmail?: boolean
}

export type New<Stored extends Row> = Omit<Stored, 'id'>

/** With the parent's row in place of its key; without one when that row is gone. */
type With<Child, Key extends keyof Child, Parent> = Omit<Child, Key> & { [Name in Key]?: Parent }

export type FieldWithFarmer = With<Field, 'farmer', Farmer>
export type CropWithField = With<Crop, 'field', Field>
export type ContractWithField<Picture = string> = With<Contract<Picture>, 'field', FieldWithFarmer>

export type FullField = Field & { crops: Crop[]; contracts: Contract[] }
export type FullFarmer = Farmer & { fields: FullField[] }

export const isPending = (row: Pick<Row, 'sync_status'>) => row.sync_status > SyncStatus.Synced
export const isLive = (row: Pick<Row, 'sync_status'>) => row.sync_status < SyncStatus.PendingDelete
/** Only what the ERP has refused can be corrected. */
export const countsAsFirm = ({ state = ContractState.Firm, ...row }: Pick<Contract, 'state' | keyof Row>) =>
  state === ContractState.Firm && !(isPending(row) && row.refused === row.revision)
/** Without an answer, or refused: only what the ERP still has tells what has become of it. */
export const isDeletionOpen = ({ sync_status, unanswered }: Row) =>
  !!unanswered && (sync_status === SyncStatus.PendingDelete || sync_status === SyncStatus.Kept)
/** `changedInErp` is like a new row whose first save got no answer: it may be that, or another one. */
export const isPerhapsInErp = (row: Row & { id_external?: unknown }) =>
  !!(row.changedInErp && row.unanswered && !row.id_external)
export const whyKept = (row: Row) => (row.sync_status === SyncStatus.Kept ? row.sync_error_msg : undefined)
export const hasErpId = (row: { id_external?: number }) => (row.id_external ?? 0) > 0
export const farmersOf = (field: Pick<Field, 'farmer' | 'farmers'>) => field.farmers ?? [field.farmer]
export const erpCodeOf = (field: Pick<Field, 'code' | 'erpCode'>) => field.erpCode ?? field.code
