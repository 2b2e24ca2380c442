import type {
  ContractBody,
  ErpContract,
  ErpContractLine,
  ErpCrop,
  ErpFarmer,
  ErpField,
} from '@tillora/common/contracts/entities'
import type { DcEntry } from '@tillora/common/contracts/masterData'
import type { Datos } from '../../data'
import { createMaestros } from './maestros'

/** `version` is the counter's value at the record's last change. */
type Versionado<Registro> = Registro & { version: number; dcs: DcEntry[] }

/** A supplier has a record for each company. */
export type Proveedor = Versionado<ErpFarmer>
export type Finca = Versionado<ErpField>
export type Cultivo = Versionado<ErpCrop>
export type LineaContrato = ErpContractLine & { dcs: DcEntry[] }
export type ContratoCompra = ErpContract & { version: number; proveedor: string; lineas: LineaContrato[] }

export const records = () => ({
  proveedores: [] as Proveedor[],
  fincas: [] as Finca[],
  cultivosDeFinca: [] as Cultivo[],
  contratosCompra: [] as ContratoCompra[],
  correosDeContratos: [] as ContractBody[],
  maestrosContratos: createMaestros(),
  configuracionContratos: { tipoProveedor: 'AGR', esResponsable: true, unidadSuperficie: 'Ha' } as object,
  sincronizacionContratos: {
    version: 1,
    /** The master lists have changed at this version. */
    versionMaestros: 1,
    /** Some ERPs answer the empty key of a new record as a removal. */
    borraClavesVacias: false,
    /** Some take a record whose owner, field or supplier they do not have. */
    aceptaHuerfanos: false,
  },
})

export const nuevaVersion = ({ sincronizacionContratos }: Datos) => ++sincronizacionContratos.version
