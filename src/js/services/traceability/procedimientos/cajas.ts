/*
 * Queries boxes and their links to order lines, workers' labels, activity, pallets, lines and
 * batches by running stored procedures. Each call gives a procedure name, its parameters and the
 * name of a JSON result, and declares the row type itself. Nothing here ties that type to the JSON
 * name, so the two must be kept in step by hand. The keys given to `parametrosSP` come from the
 * parameter names, which explains the mixed spellings such as `Id_Envase` and `idLPV`.
 */
import type { CajaDeLinea } from '@tillora/common/production/cajasDeLinea'
import { parametrosSP } from '@tillora/common/respuesta'
import type { RegistroActividad } from '@tillora/common/traceability/caja'
import type { DatoComplementario } from '@tillora/common/traceability/datosEntidad'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { callExecuteSPERP } from '@/js/services/procedures'
import type { Ids } from '../resources'

/** A row's `Id` is that of its order line. */
export const callArticulosElaboradosXLineaPedidoVenta = (idLPV: Ids) =>
  callExecuteSPERP<{ Id: number; EnvasesConfeccionados: number }>(
    'APPTILLORA_ArticulosElaboradosXLineaPedidoVenta',
    parametrosSP({ idLPV }),
    'EnvasesConfeccionadosXLineaPedidoJSON',
  )

/**
 * Declares `Valor` alone, so callers cannot come to rely on other fields of the row.
 */
export const callObtenerNumeroEtiquetasTrabajadorXEnvase = (Id_Envase: number) =>
  callExecuteSPERP<Pick<DatoComplementario, 'Valor'>>(
    'APPTRAZABILIDAD_ObtenerNumeroEtiquetasTrabajadorXEnvase',
    parametrosSP({ Id_Envase }),
    'DatoComplementarioJSON',
  )

/**
 * Takes the numeric id of the box, whereas the search for its pallet takes the box's code as text.
 */
export const callRegistrosActividadXArticuloElaborado = (idArtElaborado: number) =>
  callExecuteSPERP<RegistroActividad>(
    'APPTILLORA_RegistrosActividadXArticuloElaborado',
    parametrosSP({ idArtElaborado }),
    'Trazabilidad.ArticuloElaboradoRegistroActividadJSON',
  )

/** The pallet that holds the box, if there is one. */
export const callArticuloNumeroSerieXArticuloElaborado = (codigoArticuloElaborado: string) =>
  callExecuteSPERP<UnidadContenedora>(
    'APPTILLORA_ArticuloNumeroSerieXArticuloElaborado',
    parametrosSP({ codigoArticuloElaborado }),
    'Almacen.UnidadContenedoraJSON',
  )

/**
 * `asignados` is 0 or 1, not a boolean: a caller with a `boolean` has to convert it first.
 */
export const callArticulosElaboradosXLineaProduccion = (
  idLineaProduccion: number,
  asignados: 0 | 1,
  idUsuario: number,
) =>
  callExecuteSPERP<CajaDeLinea>(
    'APPTILLORA_ArticulosElaboradosXLineaProduccion',
    parametrosSP({ idLineaProduccion, asignados, idUsuario }),
    'Trazabilidad.ArticuloElaboradoJSON',
  )

/**
 * The result name has no schema prefix here, unlike the others with a dot; it is passed literally.
 */
export const callPartidasXArticuloNumeroSerie = (idArticuloNumeroSerie: number) =>
  callExecuteSPERP<Partida>(
    'APPTILLORA_PartidasXArticuloNumeroSerie',
    parametrosSP({ idArticuloNumeroSerie }),
    'PartidaJSON',
  )
