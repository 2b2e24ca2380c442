/** The number under which a download names each kind of record. */
export const MasterData = {
  DataComplementary: 0,
  OwnershipTypes: 1,
  QualityProtocols: 2,
  Campaigns: 3,
  Varieties: 4,
  Countries: 5,
  Farmers: 6,
  Fields: 7,
  Crops: 8,
  Contracts: 9,
  FamiliesOfVarieties: 10,
  WayToPay: 11,
  Retention: 12,
  Business: 13,
  VatRate: 14,
  Zones: 15,
} as const

/** The ERP's numbers of the entities that have complementary data. */
export const DcEntity = { Farmer: 8, Field: 1037, Crop: 1024, ContractLine: 1054 } as const

/** Any other number is a text. */
export const DcDataType = { Date: 1, Number: 2, List: 4 } as const

export type DcValue = string | number | boolean | null

export interface DcEntry {
  code: string
  value: DcValue
}

export interface DcDefinition {
  code: string
  name: string
  dataType: number
  required?: boolean
  entity: number
  order?: number
  defaultValue?: DcValue
  /** The choices of a list. */
  values?: DcEntry[]
}

export interface Named<Id = number> {
  id: Id
  name: string
}

export interface Coded extends Named {
  code: string
}

export interface MasterRows {
  DataComplementary: DcDefinition
  OwnershipTypes: Named
  QualityProtocols: Named
  Campaigns: Named
  Varieties: Coded
  Countries: Named<string>
  FamiliesOfVarieties: Coded
  WayToPay: Coded
  Retention: Coded
  Business: Coded
  VatRate: Coded & { business: number }
  Zones: Named
}

/** An empty list may arrive as null. */
export interface Changes<Row> {
  NewData: Row[] | null
  /** Keys, or records that hold them. */
  RemoveData: unknown[] | null
}

/** For each kind, by its number, the keys that the device holds, joined by commas. */
export type Versions = Record<number, string>

export type MasterChanges = { [Kind in keyof MasterRows]: Changes<MasterRows[Kind]> } & {
  MaxVersion: string
  DataComplementary: { DataComplementaryList: DcEntry[] | null }
}
