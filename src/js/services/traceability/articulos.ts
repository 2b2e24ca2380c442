/*
 * Looks up articles, article families and brands through two shared resources. The lists and
 * filtered reads go through `paletizado`. The look-ups by code go through `trazabilidad`, and
 * their replies are typed as either one record or an array, so a caller has to handle both shapes.
 */
import { TipoArticulo } from '@tillora/common/enums'
import type { Respuesta } from '@tillora/common/respuesta'
import type { Articulo, FamiliaArticulo, Marca } from '@tillora/common/traceability/articulo'
import { paletizado, trazabilidad } from './resources'

interface ArticuloCriteria {
  id?: number
  codigoArticulo?: string
  tipoArticulo?: TipoArticulo
}

/**
 * The defaults stand in for undefined only: a call without arguments sends `Id` 0 and an empty
 * `CodigoArticulo`. `tipoArticulo` has no default, so without it no `TipoArticulo` reaches the
 * query.
 */
export const callObtenerArticulos = ({ id = 0, codigoArticulo = '', tipoArticulo }: ArticuloCriteria = {}) =>
  paletizado.get<Respuesta<Articulo[]>>('/Articulos', {
    Id: id,
    CodigoArticulo: codigoArticulo,
    TipoArticulo: tipoArticulo,
  })

export const callObtenerArticulosDeTipoEnvase = () =>
  callObtenerArticulos({ tipoArticulo: TipoArticulo.Envase })

export const callObtenerArticulosTipoProducto = () => paletizado.get<Respuesta>('/ArticulosTipoProducto')

export const callObtenerArticulosMateriaPrimaDeUnaFamilia = (idFamiliaArticulo?: number) =>
  paletizado.get<Respuesta<Articulo[]>>('/ArticulosMateriaPrimaDeUnaFamilia', { idFamiliaArticulo })

export const callObtenerArticulosDeTipoProductoPorCodigo = (codigoArticuloProducto: string) =>
  trazabilidad.get<Respuesta<Articulo | Articulo[]>>('/ArticulosTipoProductoPorCodigo', {
    codigoArticuloProducto,
  })

export const callObtenerArticulosDeTipoEnvasePorCodigo = (codigoArticuloEnvase: string) =>
  trazabilidad.get<Respuesta<Articulo | Articulo[]>>('/ArticuloDeTipoEnvasePorCodigo', {
    codigoArticuloEnvase,
  })

export const callObtenerEnvasePorDefectoDestrioXFamilia = (idFamilia: number) =>
  paletizado.get<Respuesta<Articulo>>('/EnvasePorDefectoDestrioXFamilia', { idFamilia })

/**
 * `{ id: undefined }` still sends `Id` 0, since a destructuring default replaces an undefined
 * value as well as a missing key.
 */
export const callObtenerFamiliasDeArticulos = ({ id = 0, codigoFamilia = '' } = {}) =>
  paletizado.get<Respuesta<FamiliaArticulo[]>>('/FamiliaDeArticulo', { Id: id, CodigoFamilia: codigoFamilia })

export const callObtenerFamiliaDeArticulosPorCodigo = (codigoFamilia: string) =>
  trazabilidad.get<Respuesta<FamiliaArticulo | FamiliaArticulo[]>>('/FamiliaDeArticulosPorCodigo', {
    codigoFamilia,
  })

export const callObtenerMarcas = ({ id = 0, codigoMarca = '' } = {}) =>
  paletizado.get<Respuesta<Marca[]>>('/Marcas', { Id: id, CodigoMarca: codigoMarca })

export const callObtenerMarcaPorCodigo = (codigoMarca: string) =>
  trazabilidad.get<Respuesta<Marca | Marca[]>>('/MarcaPorCodigo', { codigoMarca })

// For lines that pack the harvest of a farm. Without a code, each gives its whole list.

type Codigo = string | null | undefined

/**
 * The parameters bear the endpoint's own capitalised keys, because the shorthand object turns each
 * name into a query key. Renaming one here changes the request.
 */
export const callObtenerFamiliasDeArticulosRecoleccion = (
  Id: number,
  CodigoFamilia: Codigo,
  IdFinca: number,
) =>
  paletizado.get<Respuesta<FamiliaArticulo[]>>('/FamiliaDeArticuloRecoleccionXLineaProduccion', {
    Id,
    CodigoFamilia,
    IdFinca,
  })

/**
 * A null code drops out of the query while a zero id stays: `(0, null)` sends `Id` 0 and nothing
 * else.
 */
export const callObtenerEnvasesParaRecoleccion = (Id: number, CodigoArticulo?: Codigo) =>
  paletizado.get<Respuesta<Articulo[]>>('/EnvasesParaRecoleccion', { Id, CodigoArticulo })

export const callObtenerPaletsParaRecoleccion = (Id: number, CodigoArticulo?: Codigo) =>
  paletizado.get<Respuesta<Articulo[]>>('/PaletsParaRecoleccion', { Id, CodigoArticulo })
