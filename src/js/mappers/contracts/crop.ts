import type { CropBody, ErpCrop } from '@tillora/common/contracts/entities'
import { SyncStatus, type Crop, type CropWithField, type New } from '@/js/repositories/contracts/rows'
import { mapDcsToERP, mapERPDcsToLocal, type WithDcs } from './complementaryData'
import type { KeysByCode } from './field'

export const mapCropToERP = (crop: CropWithField): CropBody => ({
  Code: crop.id_external || undefined,
  Description: crop.name,
  Surface: crop.surface,
  FarmCode: crop.field!.code,
  VarietyCode: crop.variety,
  PlantationDate: crop.plantationDate,
  DataComplementary: mapDcsToERP(crop.dcs),
})

const idsIn = (text: string | null) => (text ? text.split(',').map(id => parseInt(id, 10)) : [])

/** Null when its field is not on the device. */
export function mapERPCropToLocal(crop: WithDcs<ErpCrop>, fieldsByCode: KeysByCode): New<Crop> | null {
  const field = fieldsByCode.get(crop.field)?.[0]
  if (!field) return null
  return {
    ...crop,
    id_external: crop.code,
    field,
    // Protocols are never uploaded: an ERP that says nothing of them must not wipe those chosen here.
    protocols: crop.protocols === undefined ? undefined : idsIn(crop.protocols),
    dcs: mapERPDcsToLocal(crop.dcs),
    sync_status: SyncStatus.Synced,
  }
}
