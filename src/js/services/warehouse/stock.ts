/*
 * Reads stock totals, reservations and locations through stored procedures. Two small builders
 * hold what the calls of a kind share, the reply type and the third argument, so that each
 * exported function adds just its procedure and parameters.
 */
import { parametrosSP } from '@tillora/common/respuesta'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type { AcumuladoExistencias } from '@tillora/common/warehouse/acumulado'
import { callExecuteSPERP } from '@/js/services/procedures'

/**
 * Returns the function that does the call. The computed key gives each procedure its own parameter
 * name: `GetItemsExistences(7)` sends `{ IdArticulo: 7 }`.
 */
const existencias = (procedure: string, idName: string) => (id: number) =>
  callExecuteSPERP<AcumuladoExistencias>(
    procedure,
    parametrosSP({ [idName]: id }),
    'Almacen.AcumuladoExistenciasJSON',
  )

export const GetANSExistences = existencias('APPTRAZABILIDAD_AcumuladoExistenciasXAnsDetalle', 'IdANS')
export const GetItemsExistences = existencias(
  'APPTRAZABILIDAD_AcumuladoExistenciasXArticuloDetalle',
  'IdArticulo',
)
export const GetBatchExistences = existencias(
  'APPTRAZABILIDAD_AcumuladoExistenciasXPartidaDetalle',
  'IdPartida',
)

/**
 * The reply is typed `unknown`, so a caller must narrow it before reading any field.
 */
export const callReservasXIdUnidadLogistica = (IdUL: number) =>
  callExecuteSPERP<unknown>(
    'APPTRAZABILIDAD_ReservasXIdUnidadLogistica',
    parametrosSP({ IdUL }),
    'Almacen.UnidadContenedoraReservaJSON',
  )

const ubicaciones = (procedure: string, parametros: Parameters<typeof parametrosSP>[0]) =>
  callExecuteSPERP<Ubicacion>(procedure, parametrosSP(parametros), 'Almacen.UbicacionJSON')

/**
 * The code is appended as it is: `A01` becomes the filter `barcode:A01`.
 */
export const callUbicacionByBarcode = (codigo: string) =>
  ubicaciones('APPTILLORA_Ubicaciones', { filtro: `barcode:${codigo}` })

export const callPickDestinations = (filtro: string, idsGrupoEmpresarial?: number) =>
  ubicaciones('APPTILLORA_UbicacionesXIdGrupoEmpresarial', { filtro, idsGrupoEmpresarial })
