/*
 * Describes farmers, fields, crops and contracts in two forms: the rows that a download brings and
 * the bodies that a save sends. The two forms differ in key names and in nesting, so a row has to
 * be mapped, not passed on. A download keeps contract lines and complementary data in flat lists
 * beside their owners, each entry with its owner's key; a body carries them nested inside the
 * owner.
 */
import type { Changes, DcEntry, DcValue } from './masterData'

/**
 * `Firm` is 0 and `ErpContract.state` may be missing, so compare with the constant: a truthiness
 * test takes a firm contract for one without a state.
 */
export const ContractState = { Firm: 0, Proposal: 1 } as const
export const PriceType = { LumpSum: 0, PerKg: 1 } as const

/** A feature collection whose first feature holds a list of rings, one level less than its type says. */
export interface Outline {
  type?: 'FeatureCollection'
  features?: {
    type: 'Feature'
    properties: Record<string, unknown> | null
    /**
     * The levels are ring, point and number: `coordinates[0][1]` is the second point of the first
     * ring.
     */
    geometry: { type: string; coordinates: number[][][] }
  }[]
}

// As the download brings them.

/** A supplier of several companies comes once for each. */
export interface ErpFarmer {
  Codigo: string
  Identificador: string
  Nombre: string
  PaisEmisor?: string
  Email?: string
  Numero?: string
  NombreDireccion?: string
  TipoVia?: string
  NombreVia?: string
  PaisDireccion?: string
  Empresa?: string
  TipoIva?: string
  Retencion?: string
  FormaPago?: string
}

export interface ErpField {
  Id: number
  Codigo: string
  Nombre: string
  SuperficieCultivable: number
  Agricultor: string
  Id_RegimenTenencia: number
  GeoJson: Outline | null
  Id_Zona: number
}

export interface ErpCrop {
  code: string
  name: string
  surface: number
  field: string
  variety: string
  varietyName?: string
  plantationDate: string
  campaign?: number
  /** Ids, joined by commas. */
  protocols?: string | null
}

export interface ErpContract {
  id_external: number
  field: string
  startDate: string
  endDate: string
  state?: number
  signed?: boolean
  signature?: string
  images?: string[]
}

/**
 * `idContract` ties the line to its contract, since lines arrive in `NewDataLines` and not inside
 * `ErpContract`.
 */
export interface ErpContractLine {
  id?: number
  id_external: number
  idContract: number
  variety: number
  varietyName: string
  quantity: number
  price: number
  priceType: number
  amount: number
}

/**
 * Each list may be null on its own, so complementary data can come for a record that is not in
 * `NewData`.
 */
export interface EntityChanges {
  MaxVersion: string
  Farmers: Changes<ErpFarmer> & { DataComplementary: (DcEntry & { farmer: string })[] | null }
  Fields: Changes<ErpField> & { DataComplementary: (DcEntry & { field: string })[] | null }
  Crops: Changes<ErpCrop> & { DataComplementary: (DcEntry & { crop: string })[] | null }
  Contracts: Changes<ErpContract> & {
    NewDataLines: ErpContractLine[] | null
    DataComplementary: (DcEntry & { line: number })[] | null
  }
}

// As the save operations take them.

export interface DcBody {
  Code: string
  Value: DcValue
}

export interface FarmerBody {
  Codigo: string
  TipoProveedor: string | null
  Identificador: string
  PaisEmisor?: string
  Nombre: string
  Email?: string
  TelefonoMovil?: string
  DatosComplementarios: DcBody[]
  Direccion: {
    Nombre?: string
    UsoDireccion: number
    TipoVia?: string
    NombreVia?: string
    PaisDireccion?: string
  }[]
  /**
   * `Retención` has an accent here but not in `ErpFarmer`, so spreading a downloaded row does not
   * fill it.
   */
  ProveedorEmpresa: { Empresa?: string; TipoIva?: string; Retención?: string; FormaPago?: string }[]
}

export interface FieldBody {
  Id: number
  Code: string
  Name: string
  Surface: number
  Owner: string
  OwnershipType: number
  DataComplementary: DcBody[]
  GeoJson: Outline | null
  Zone: number
}

export interface CropBody {
  Code?: string
  Description: string
  Surface: number
  FarmCode: string
  VarietyCode: string
  PlantationDate: string
  DataComplementary: DcBody[]
}

export interface ContractBody {
  Id: number
  Date: string
  StartDate: string
  EndDate: string
  Provider: string
  State: number
  Lines: {
    /**
     * The literal type admits 0 alone, so a line's downloaded id cannot be sent here.
     */
    Id: 0
    Article: number
    Price: number
    Quantity: number
    Amount: number
    PriceType: number
    DataComplementary: DcBody[]
    Field: string
  }[]
  Images: { name: string; image: string }[]
  SendEmail: boolean
}
