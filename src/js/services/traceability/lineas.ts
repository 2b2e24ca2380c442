/*
 * Reads the production lines open to the user with their palletizing and dumping points, and saves
 * the user's lines and the links between dumping points and production elements. The id of a line
 * leads to its points, and the id of a dumping point to its links. The calls are spread over three
 * resources, so a path can't be moved to another one just because its subject is the same.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type {
  LineaProduccion,
  PuntoPaletizado,
  PuntoVolcado,
  UsuarioLineaProduccion,
} from '@tillora/common/traceability/linea'
import type { PuntoVolcadoElementoProduccion } from '@tillora/common/traceability/volcado'
import type { Once } from '@/js/services/once'
import { paletizado, trazabilidad, volcado } from './resources'

export const callObtenerLineasDeProduccion = () =>
  volcado.get<Respuesta<LineaProduccion[]>>('/LineasDeProduccionAutorizadas')

/**
 * The reply may be one line or an array of them, so check the shape before using it.
 */
export const callObtenerLineaDeProduccionPorCodigo = (codigoLinea: string) =>
  volcado.get<Respuesta<LineaProduccion | LineaProduccion[]>>('/LineaDeProduccionAutorizadaPorCodigo', {
    codigoLinea,
  })

export const callObtenerLineaPorDefectoDefinidaDelUsuario = () =>
  paletizado.get<Respuesta<LineaProduccion>>('/LineaPorDefectoDefinidaDelUsuario')

/** Saves the rows of the user's lines that have changed. */
export const callProductionLineUser = (lineas: UsuarioLineaProduccion[]) =>
  volcado.post<Respuesta>('/GuardarUsuarioLineaProduccion', {}, lineas)

export const callObtenerPuntosDePaletizado = (idLineaProduccion: number) =>
  trazabilidad.get<Respuesta<PuntoPaletizado[]>>('/PuntosDePaletizadoAutorizados', { idLineaProduccion })

export const callObtenerPuntoDePaletizadoPorCodigo = (codigoPuntoPaletizado: string) =>
  trazabilidad.get<Respuesta>('/PuntoDePaletizadoAutorizadoPorCodigo', { codigoPuntoPaletizado })

export const callObtenerPuntosDeVolcado = (idLineaProduccion: number) =>
  volcado.get<Respuesta<PuntoVolcado[]>>('/PuntosDeVolcado', { idLineaProduccion })

/** `TipoElementoProduccion` 1 lists production outputs, 3 palletizing points. */
export const callSalidaProduccionxLineaProduccionPuntoVolcado = (
  idPuntoVolcado: number,
  TipoElementoProduccion: number,
) =>
  volcado.get<Respuesta<unknown, PuntoVolcadoElementoProduccion[]>>(
    '/SalidaProduccionxLineaProduccionPuntoVolcado',
    { idPuntoVolcado, TipoElementoProduccion },
  )

/**
 * Posts the same row type that the call above reads, so links can be read, edited and sent back as
 * the body.
 */
export const callGuardarPuntoVolcadoElementoProduccion = (enlaces: PuntoVolcadoElementoProduccion[]) =>
  volcado.post<Once<Respuesta>>('/GuardarPuntosVolcadoElementoProduccion', {}, enlaces)
