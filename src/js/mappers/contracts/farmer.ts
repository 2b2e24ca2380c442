/*
 * Turns a stored farmer into the ERP's body with Spanish keys, and an ERP farmer into a row marked
 * as synced. The address and the company terms are nested lists on the way up but flat properties
 * of the farmer on the way down, so the two mappings don't mirror each other key by key.
 */
import type { ErpFarmer, FarmerBody } from '@tillora/common/contracts/entities'
import { webStorage } from '@tillora/common/storage/webStorage'
import { SyncStatus, type Farmer, type New } from '@/js/repositories/contracts/rows'
import { mapDcsToERP, mapERPDcsToLocal, type WithDcs } from './complementaryData'

const FISCAL_ADDRESS = 0

/**
 * Only a farmer without a code takes the supplier type from web storage. A missing address or
 * missing terms give an empty list.
 */
export const mapFarmerToERP = ({ address, CompanyProvider: terms, ...farmer }: New<Farmer>): FarmerBody => ({
  Codigo: farmer.code,
  TipoProveedor: farmer.code ? '' : webStorage.getItem('tipoProveedor'),
  Identificador: farmer.identifier,
  PaisEmisor: farmer.country,
  Nombre: farmer.name,
  Email: farmer.email,
  TelefonoMovil: farmer.phone,
  DatosComplementarios: mapDcsToERP(farmer.dcs),
  Direccion: address
    ? [
        {
          Nombre: address.name,
          UsoDireccion: FISCAL_ADDRESS,
          TipoVia: address.type,
          NombreVia: address.name2,
          PaisDireccion: address.country,
        },
      ]
    : [],
  ProveedorEmpresa: terms
    ? [
        {
          Empresa: terms.business,
          TipoIva: terms.VATRate,
          Retención: terms.retention,
          FormaPago: terms.wayToPay,
        },
      ]
    : [],
})

/**
 * Address and terms are built even when the ERP leaves their values empty. The phone is read from
 * Numero, though it goes up as TelefonoMovil.
 */
export const mapERPFarmerToLocal = (farmer: WithDcs<ErpFarmer>): New<Farmer> => ({
  code: farmer.Codigo,
  identifier: farmer.Identificador,
  name: farmer.Nombre,
  country: farmer.PaisEmisor,
  email: farmer.Email,
  phone: farmer.Numero,
  dcs: mapERPDcsToLocal(farmer.dcs),
  address: {
    name: farmer.NombreDireccion,
    type: farmer.TipoVia,
    name2: farmer.NombreVia,
    country: farmer.PaisDireccion,
  },
  CompanyProvider: {
    business: farmer.Empresa,
    VATRate: farmer.TipoIva,
    retention: farmer.Retencion,
    wayToPay: farmer.FormaPago,
  },
  sync_status: SyncStatus.Synced,
})
