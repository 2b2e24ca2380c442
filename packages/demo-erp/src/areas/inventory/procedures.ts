/*
 * Answers the app's read procedures for stock counts out of the data in memory. Most take their
 * filters from the call's parameters through `es`, and those that take a search text hand it to
 * `filtrar`. Stock and counts go through the same `cumple`, because a count is first turned into
 * the shape of a stock line.
 */
import type { UnidadDeRecuento } from '@tillora/common/almacen'
import { comoAcumulado, todasLasExistencias, type Existente } from '../../packing/almacen'
import type { Pale } from '../../packing/tipos'
import { filtrar, type Llamada, type Procedimientos } from '../../procedure'
import { claveDe, comoExistente, comoRecuento, diaDe } from './recuentos'

/** 0 and no value let everything through. */
const es = ({ parametro }: Llamada, nombre: string, id?: number) =>
  [0, id].includes(Number(parametro(nombre)))

/**
 * All five filters must pass. Stock on no pallet has no pallet id, so it drops out as soon as
 * `IdUnidadLogistica` names one.
 */
const cumple = (llamada: Llamada, { linea, pale, Ubicacion }: Existente) =>
  es(llamada, 'Ubicacion', Ubicacion?.Id) &&
  es(llamada, 'IdAlmacen', Ubicacion?.Almacen.Id) &&
  es(llamada, 'IdArticulo', linea.Articulo.Id) &&
  es(llamada, 'FamiliaArticulo', linea.Articulo.Familia?.Id) &&
  es(llamada, 'IdUnidadLogistica', pale?.Id)

/**
 * Both days go through `diaDe`, so the way the app wrote the date does not matter.
 */
const delDia = ({ datos, parametro }: Llamada, nombre: string) =>
  datos.recuentos.filter(({ dia }) => dia === diaDe(parametro(nombre)))

const comoUnidad = ({ Id, NumeroSerie, Ubicacion, Existencias }: Pale): UnidadDeRecuento => ({
  Id,
  NumeroSerie,
  Ubicacion,
  Codigo: NumeroSerie,
  Nombre: Existencias[0]?.Articulo.Nombre,
})

export const procedimientosRecuento: Procedimientos = {
  APPTILLORA_RecuentoExistencias: llamada =>
    delDia(llamada, 'FechaRecuento')
      .filter(recuento => cumple(llamada, comoExistente(llamada.datos, recuento)))
      .map(recuento => comoRecuento(llamada.datos, recuento)),

  APPTILLORA_ExistenciasAFechaParaRecuento(llamada) {
    const { datos } = llamada
    // The date only picks the counts that hide a line. With `listarContadas` nothing is hidden,
    // and counted lines stay in the list.
    const ocultos = datos.opcionesRecuento[0]?.listarContadas ? [] : delDia(llamada, 'fecha')
    // Counts and stock lines have different ids, so they are matched by `claveDe`.
    const contadas = new Set(ocultos.map(recuento => claveDe(comoExistente(datos, recuento))))
    return todasLasExistencias(datos)
      .filter(existente => cumple(llamada, existente) && !contadas.has(claveDe(existente)))
      .map(comoAcumulado)
  },

  APPTILLORA_ArticuloXIdGrupoEmpresarialXFamiliarArticulo: llamada =>
    filtrar(llamada.datos.articulos, llamada.parametro('filtro')).filter(({ Familia }) =>
      es(llamada, 'idsFamiliarArticulo', Familia?.Id),
    ),
  // Any article may be kept in any location.
  APPTILLORA_ArticuloXIdGrupoEmpresarialXUbicacion: ({ datos, parametro }) =>
    filtrar(datos.articulos, parametro('filtro')),

  // Empty pallets are left out. The text is compared with the serial number and the barcode, given
  // under the names in the projection.
  APPTILLORA_ArticulosNumeroSerieRecuentoExistencias: ({ datos, parametro }) =>
    filtrar(
      datos.pales.filter(({ Existencias }) => Existencias.length),
      parametro('filtro'),
      pale => ({ Codigo: pale.NumeroSerie, CodigoBarras: pale.CodigoBarrasPale }),
    ).map(comoUnidad),
  // Family and lot must match in one and the same stock line: a mixed pallet with family 1 in lot
  // 5 and family 2 in lot 6 is not found for family 1 with lot 6.
  APPTRAZABILIDAD_ObtenerArticulosNumerosSerie: llamada =>
    llamada.datos.pales
      .filter(({ Existencias }) =>
        Existencias.some(
          ({ Articulo, Lote }) =>
            es(llamada, 'IdFamilia', Articulo.Familia?.Id) && es(llamada, 'IdLote', Lote?.Id),
        ),
      )
      .map(comoUnidad),

  // A lot whose `idFamilia` is 0 is listed for every family.
  APPTRAZABILIDAD_ObtenerLotes: llamada =>
    llamada.datos.lotes.filter(({ idFamilia }) => !idFamilia || es(llamada, 'IdFamilia', idFamilia)),
  APPTRAZABILIDAD_ObtenerLotesPorCodigo: ({ datos, parametro }) => filtrar(datos.lotes, parametro('filtro')),
}
