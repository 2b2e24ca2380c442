/*
 * Reads packaging templates, quantities per container and the latest packagings of a line, and
 * changes the packaging of a production element. A change names the pallet type, container type,
 * product and brand by id, and adds the number of containers per pallet. All but the latest
 * packagings go through `paletizado`.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { CantidadPorEnvase } from '@tillora/common/traceability/articulo'
import type { PlantillaTipoEnvasado } from '@tillora/common/traceability/envasado'
import { paletizado, trazabilidad, type Ids } from '../resources'

/** The token names the user, but these endpoints still expect both keys. */
const NO_CREDENTIALS = { usuario: '', password: '' }

export const callObtenerPlantillasDeTipoEnvasadoParaPuntosDePaletizado = (
  idFamiliaArticulo: number,
  idsPuntosPaletizado: Ids,
) =>
  paletizado.get<Respuesta<PlantillaTipoEnvasado[]>>('/PlantillasDeTipoEnvasadoParaPuntosDePaletizado', {
    idFamiliaArticulo,
    idsPuntosPaletizado,
    ...NO_CREDENTIALS,
  })

export const callObtenerTodasLasCantidadesNormalizadasPorEnvaseYProducto = () =>
  paletizado.get<Respuesta<CantidadPorEnvase[]>>('/TodasLasCantidadesNormalizadasPorEnvaseYProducto', {
    ...NO_CREDENTIALS,
  })

/** `Mensaje` is no JSON: it holds the kilos per container with a decimal comma. */
export const callObtenerCapacidadEnvaseYProducto = (
  idProducto: number,
  idEnvase: number,
  idLineaPedidoVenta: number,
) =>
  paletizado.get<Respuesta>('/ObtenerCapacidadEnvaseYProducto', { idProducto, idEnvase, idLineaPedidoVenta })

/**
 * Six numbers in a row mean that swapped ids still compile; the pallet type comes before the
 * container type, and the product after both.
 */
export const callCambiarTipoEnvasadoXPuntoPaletizado = (
  idPuntoPaletizado: number,
  idArticuloTipoPale: number,
  idArticuloTipoEnvase: number,
  idArticuloProducto: number,
  idMarca: number,
  cantidadEnvasesPorPalet: number,
) =>
  paletizado.get<Respuesta>('/CambiarTipoEnvasadoXPuntoPaletizado', {
    idPuntoPaletizado,
    idArticuloTipoPale,
    idArticuloTipoEnvase,
    idArticuloProducto,
    idMarca,
    cantidadEnvasesPorPalet,
  })

/**
 * An id alone doesn't tell which kind of element it belongs to, so one of these two texts is sent
 * along with it.
 */
export type TipoElementoEnvasado = 'PuntoPaletizado' | 'SalidaProduccion'

/**
 * Posts without a body: the seven values are the second argument, which is the query. The call
 * above covers palletizing points only, while this one takes either kind of element.
 */
export const callModificarDatosEnvasadoEnElementoDeProduccion = (
  idElemento: number,
  tipoElemento: TipoElementoEnvasado,
  idArticuloTipoPale: number,
  idArticuloTipoEnvase: number,
  idArticuloProducto: number,
  idMarca: number,
  cantidadEnvasesPorPalet: number,
) =>
  paletizado.post<Respuesta>('/ModificarDatosEnvasadoEnElementoDeProduccion', {
    idElemento,
    tipoElemento,
    idArticuloTipoPale,
    idArticuloTipoEnvase,
    idArticuloProducto,
    idMarca,
    cantidadEnvasesPorPalet,
  })

export const callObtenerUltimasConfeccionesLineaDeProduccion = (
  idLineaProduccion: number,
  numeroDeElementosMostrar: number,
) =>
  trazabilidad.get<Respuesta>('/UltimasConfeccionesLineaDeProduccion', {
    idLineaProduccion,
    numeroDeElementosMostrar,
  })
