/*
 * Sends farmers, fields, crops and contracts to the ERP to be saved or deleted, through one
 * resource for each ERP module. The save methods take bodies that are already in the ERP's form,
 * while the remove methods take the device's row and pick the key out of it. Nothing here looks at
 * the verdict in the reply: the caller receives it and has to check it.
 */
import type { ContractBody, CropBody, FarmerBody, FieldBody } from '@tillora/common/contracts/entities'
import type { Respuesta } from '@tillora/common/respuesta'
import type { Contract, Crop, Farmer, Field } from '@/js/repositories/contracts/rows'
import { ApiModule, resource } from '@/js/services/api'

const business = resource(ApiModule.BusinessManagement)
const agro = resource(ApiModule.AgroCommon)
const shopping = resource(ApiModule.Shopping)

export const ApiContractsWs = {
  saveFarmer: (farmer: FarmerBody) =>
    business.post<Respuesta<unknown, { Codigo: string }>>('/ProveedorGuardar/', {}, farmer),
  // A farmer is identified by code, whereas the other three kinds are deleted by id_external and
  // with a post.
  removeFarmer: ({ code }: Farmer) => business.del<Respuesta>('/ProveedorBorrar/', {}, { id: code }),

  /** `Tag` is the JSON text of a record with `Id`. */
  saveField: (field: FieldBody) => agro.post<Respuesta<unknown, string>>('/FincaGuardar/', {}, field),
  removeField: ({ id_external }: Field) => agro.post<Respuesta>('/FincaBorrar/', {}, { id: id_external }),

  saveCrop: (crop: CropBody) => agro.post<Respuesta<{ Code: string }>>('/CultivoGuardar/', {}, crop),
  removeCrop: ({ id_external }: Crop) => agro.post<Respuesta>('/CultivoBorrar/', {}, { id: id_external }),

  saveContract: (contract: ContractBody) =>
    shopping.post<Respuesta<unknown, { Id: number }>>('/ContratoCompraTantoAlzadoGuardar/', {}, contract),
  removeContract: ({ id_external }: Contract) =>
    shopping.post<Respuesta>('/ContratoCompraTantoAlzadoBorrar/', {}, { id: id_external }),
}
