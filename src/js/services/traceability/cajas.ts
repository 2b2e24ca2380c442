/*
 * Ties manufactured boxes to pallets and to activity records, and removes those ties again,
 * through one resource of the production module. Reads go through `get`, new ties through `post`
 * with the rows or codes as the body, and removals through `del` with a single key in the query.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type {
  ArticuloElaborado,
  CajasDelPaleEnCurso,
  CajasNoGuardadas,
  RegistroActividad,
  RegistrosGuardados,
} from '@tillora/common/traceability/caja'
import { ApiModule, resource } from '@/js/services/api'

const cajas = resource(`${ApiModule.Production}/IndividualProduction`)

export const callEnvasesAsignadosAlPaleEnCursoPorPuntoPaletizado = (palletizingPointId: number) =>
  cajas.get<Respuesta<unknown, CajasDelPaleEnCurso>>('/ManufacturedElementsAssignedToThePalletInProgress', {
    palletizingPointId,
  })

export const callObtenerArticuloElaboradoXCodigo = (code: string) =>
  cajas.get<Respuesta<ArticuloElaborado>>('/ElaboratedItemXCode', { code })

export const callObtenerArticulosElaboradosXNumeroSerie = (itemSerialNumberId: number) =>
  cajas.get<Respuesta<ArticuloElaborado[]>>('/ManufacturedItemsXSerialNumber', { itemSerialNumberId })

/**
 * The serial number and the flag travel in the query and the codes form the body, so one request
 * can link a whole batch of boxes to one pallet.
 */
export const callAsociarArticuloElaboradoConPale = (
  idItemSerialNumber: number,
  updateDataOrigin: boolean,
  codigos: string[],
) =>
  cajas.post<Respuesta<unknown, ArticuloElaborado[]>>(
    '/AssociateAElementsManufacturedWithAPallet',
    { idItemSerialNumber, updateDataOrigin },
    codigos,
  )

/**
 * The `{}` holds the place of the query. Without it the rows would become the second argument and
 * be taken for query values instead of the body.
 */
export const callGuardarArticuloElaboradoRegistroActividad = (registros: RegistroActividad[]) =>
  cajas.post<Respuesta<unknown, RegistrosGuardados>>(
    '/AssociateArticleManufacturedWithActivityRegistry',
    {},
    registros,
  )

export const callGuardarArticulosElaboradosRegistrosActividad = (
  idItemSerialNumber: number,
  pendientes: ArticuloElaborado[],
) =>
  cajas.post<Respuesta<unknown, CajasNoGuardadas>>(
    '/AssociateArticlesManufacturedWithActivitysRegistry',
    { idItemSerialNumber },
    pendientes,
  )

/**
 * Takes the same code as the function below but calls the endpoint whose name also covers updating
 * the origin data, so the two are not interchangeable.
 */
export const callEliminarAsociacionArticuloElaboradoConPaleActulizandoDatosOrigen = (
  manufacturedArticleCode: string,
) =>
  cajas.del<Respuesta>('/RemoveElementAssociationManufacturedFromAPalletUpdateDataOrigen', {
    manufacturedArticleCode,
  })

export const callEliminarAsociacionArticuloElaboradoConPale = (manufacturedArticleCode: string) =>
  cajas.del<Respuesta>('/RemoveElementAssociationManufacturedFromAPallet', { manufacturedArticleCode })

export const callEliminarRegistroActividadArticuloElaborado = (idRegistroActividad: number) =>
  cajas.del<Respuesta>('/RemoveElementAssociationManufacturedFromAActivityRegistry', { idRegistroActividad })
