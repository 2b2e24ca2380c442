/*
 * Turns a stored field, joined with its farmer, into the ERP's body, and an ERP field into a row
 * marked as synced. The farmers must be on the device first, as their code is exchanged for local
 * keys.
 */
import type { ErpField, FieldBody } from '@tillora/common/contracts/entities'
import { SyncStatus, type Field, type FieldWithFarmer, type New } from '@/js/repositories/contracts/rows'
import { mapDcsToERP, mapERPDcsToLocal, type WithDcs } from './complementaryData'

/** The local keys of the rows that the ERP knows by each code. */
export type KeysByCode = Map<string, number[]>

/**
 * Throws without a joined farmer. An empty geoJSON object goes up as null.
 */
export const mapFieldToERP = (field: FieldWithFarmer): FieldBody => ({
  Id: field.id_external ?? 0,
  Code: field.code,
  Name: field.name,
  Surface: field.surface,
  Owner: field.farmer!.code,
  OwnershipType: field.ownershipType,
  DataComplementary: mapDcsToERP(field.dcs),
  GeoJson: field.geoJSON && Object.keys(field.geoJSON).length ? field.geoJSON : null,
  Zone: field.Zone,
})

/** Null when its farmer is not on the device. */
export function mapERPFieldToLocal(field: WithDcs<ErpField>, farmersByCode: KeysByCode): New<Field> | null {
  // Several local farmers may share a code: the first becomes the field's farmer, and all their
  // keys stay in farmers.
  const farmers = farmersByCode.get(field.Agricultor)
  if (!farmers?.[0]) return null
  return {
    id_external: field.Id,
    code: field.Codigo,
    erpCode: field.Codigo,
    name: field.Nombre,
    surface: field.SuperficieCultivable,
    farmer: farmers[0],
    farmers,
    ownershipType: field.Id_RegimenTenencia,
    dcs: mapERPDcsToLocal(field.dcs),
    geoJSON: field.GeoJson,
    Zone: field.Id_Zona,
    sync_status: SyncStatus.Synced,
  }
}
