/*
 * Runs the ERP procedures behind a stock count: earlier counts, stock at a date, and searches for
 * articles, units and lots. Each call pairs a procedure with its parameters, a row type and a type
 * string. The parameter names differ between procedures, as with `idsGrupoEmpresarial` and
 * `IdGrupoEmpresarial`, so a call copied for another procedure needs its keys checked.
 */
import type { ExistenciaParaRecuento, RecuentoExistencia, UnidadDeRecuento } from '@tillora/common/almacen'
import { parametrosSP } from '@tillora/common/respuesta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Lote } from '@tillora/common/traceability/partida'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { callExecuteSPERP } from '@/js/services/procedures'

/** 0 and null both stand for any. */
export type IdsDeRecuento = Record<
  'IdArticulo' | 'IdAlmacen' | 'Ubicacion' | 'FamiliaArticulo' | 'IdUnidadLogistica',
  number | null
>

/**
 * The location may be absent or null, so check it before use.
 */
export type UnidadLogistica = UnidadDeRecuento & { Id: number; Ubicacion?: Ubicacion | null }

/**
 * Each string belongs to one row type below. The compiler does not link the two, so change them
 * together.
 */
const ARTICULO = 'Comun.ArticuloJSON'
const LOTE = 'Almacen.LoteJSON'
const UNIDAD = 'Almacen.UnidadContenedoraJSON'

/**
 * The keys of `ids` are spread into the parameters, which makes the member names of
 * `IdsDeRecuento` part of the request.
 */
export const callRecuentoExistencias = (FechaRecuento: string, ids: IdsDeRecuento) =>
  callExecuteSPERP<RecuentoExistencia>(
    'APPTILLORA_RecuentoExistencias',
    parametrosSP({ FechaRecuento, ...ids }),
    'Almacen.RecuentoExistenciaJSON',
  )

/** `fecha` is "DD/MM/YYYY". */
export const callExistenciasParaRecuento = (fecha: string, ids: IdsDeRecuento, IdCentro: number | null) =>
  callExecuteSPERP<ExistenciaParaRecuento>(
    'APPTILLORA_ExistenciasAFechaParaRecuento',
    parametrosSP({ fecha, ...ids, IdCentro }),
    'Almacen.AcumuladoExistenciasJSON',
  )

// "Familiar" is the ERP's spelling.
export const callArticulosXFamilia = (
  filtro: string,
  idsGrupoEmpresarial: number,
  idsFamiliarArticulo: number,
) =>
  callExecuteSPERP<Articulo>(
    'APPTILLORA_ArticuloXIdGrupoEmpresarialXFamiliarArticulo',
    parametrosSP({ filtro, idsGrupoEmpresarial, idsFamiliarArticulo }),
    ARTICULO,
  )

/**
 * Unlike the family id above, the location may also be given as an empty string.
 */
export const callArticulosXUbicacion = (
  filtro: string,
  idsGrupoEmpresarial: number,
  idsUbicacion: number | '',
) =>
  callExecuteSPERP<Articulo>(
    'APPTILLORA_ArticuloXIdGrupoEmpresarialXUbicacion',
    parametrosSP({ filtro, idsGrupoEmpresarial, idsUbicacion }),
    ARTICULO,
  )

/** `filtro` starts with "numeroserie:" or "barcode:". */
export const callUnidadesParaRecuento = (filtro: string, idsGrupoEmpresarial: number) =>
  callExecuteSPERP<UnidadLogistica>(
    'APPTILLORA_ArticulosNumeroSerieRecuentoExistencias',
    parametrosSP({ filtro, idsGrupoEmpresarial }),
    UNIDAD,
  )

/**
 * Returns the same row type as `callUnidadesParaRecuento`, so callers can treat both results
 * alike.
 */
export const callUnidadesXFamiliaYLote = (IdFamilia: number, IdLote: number) =>
  callExecuteSPERP<UnidadLogistica>(
    'APPTRAZABILIDAD_ObtenerArticulosNumerosSerie',
    parametrosSP({ IdFamilia, IdLote }),
    UNIDAD,
  )

/**
 * `EsMateriaPrima` is fixed at 0 and is not the caller's to choose.
 */
export const callLotesXFamilia = (IdFamilia: number, IdGrupoEmpresarial: number) =>
  callExecuteSPERP<Lote>(
    'APPTRAZABILIDAD_ObtenerLotes',
    parametrosSP({ EsMateriaPrima: 0, IdFamilia, IdGrupoEmpresarial }),
    LOTE,
  )

/**
 * Searches by text without a family, and gives the same rows as `callLotesXFamilia`.
 */
export const callLotesXCodigo = (filtro: string, idsGrupoEmpresarial: number) =>
  callExecuteSPERP<Lote>(
    'APPTRAZABILIDAD_ObtenerLotesPorCodigo',
    parametrosSP({ filtro, idsGrupoEmpresarial }),
    LOTE,
  )
