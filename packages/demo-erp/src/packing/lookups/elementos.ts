/*
 * Finds what was scanned or picked for dumping, by id, serial number, barcode, tag or batch code,
 * and wraps it in an accepted answer. Pallets and batches share one answer shape, told apart by
 * `TipoBusquedaEntidad`. Most misses end in `rechazar`, which breaks off the request; the search
 * by batch code returns its refusals as ordinary answers instead.
 */
import type { Partida } from '@tillora/common/traceability/partida'
import type { RespuestaElementoProduccion, RespuestaPartida } from '@tillora/common/traceability/volcado'
import type { Casa } from '../seeds'
import { paleDe, partidaDe } from '../buscar'
import { existenciasDePartida } from '../existencias'
import { comoPartidaParaVolcar, comoUnidadParaVolcar } from '../respuestasVolcado'
import type { Pale } from '../tipos'
import { aceptada, below, get, rechazada, rechazar } from '../../route'

/**
 * Type 0 goes with `UnidadContenedora` and type 1, below, with `Partida`; the two must stay in
 * step.
 */
const unidadLeida = (casa: Casa, pale: Pale): RespuestaElementoProduccion => ({
  ...aceptada(),
  TipoBusquedaEntidad: 0,
  UnidadContenedora: comoUnidadParaVolcar(casa, pale),
  EstaEnExistencias: pale.Existencias.length > 0,
})

/** Its stock lines come only when it is read by its id. */
const sinExistencias = (partida: Partida): Partida => ({ ...partida, Existencias: [] })

/**
 * The stock lines are stripped from the batch, so `EstaEnExistencias` is worked out from the
 * house's own records.
 */
const partidaLeida = (casa: Casa, partida: Partida): RespuestaElementoProduccion => ({
  ...aceptada(),
  TipoBusquedaEntidad: 1,
  Partida: sinExistencias(partida),
  EstaEnExistencias: existenciasDePartida(casa, partida.Id).length > 0,
})

/**
 * It stands to the right of `??` in the lookups, which therefore count on it not returning.
 */
const desconocido = (codigo = '') => rechazar(`No existe ningún palé ni partida con el código ${codigo}.`)

export const rutasElementos = below('/api/Trazabilidad/Volcado', [
  get('/ArticuloNumeroSerieXId', ({ datos, numero }) => {
    const pale = paleDe(datos, numero('idArticuloNumeroSerie'))
    // Only the lookup by id refuses an empty pallet; the others return it with `EstaEnExistencias`
    // false.
    if (!pale.Existencias.length) rechazar(`El palé ${pale.NumeroSerie} no tiene existencias.`)
    return unidadLeida(datos, pale)
  }),

  get('/ArticuloNumeroSerieXNumeroSerie', ({ datos, query: { numeroSerie } }) =>
    unidadLeida(
      datos,
      datos.pales.find(pale => pale.NumeroSerie === numeroSerie) ?? desconocido(numeroSerie),
    ),
  ),

  get('/ElementoDeProduccionPorCodigoDeBarras', ({ datos, query: { codigoDeBarras } }) => {
    // Pallets are tried before batches, so a barcode that both carried would give the pallet.
    const pale = datos.pales.find(pale => pale.CodigoBarrasPale === codigoDeBarras)
    if (pale) return unidadLeida(datos, pale)
    const partida = datos.partidas.find(
      partida => partida.IdentificadorUnicoCodigoDeBarras === codigoDeBarras,
    )
    return partidaLeida(datos, partida ?? desconocido(codigoDeBarras))
  }),

  get('/ElementoDeProduccionPorCodigoTag', ({ datos, query: { codigoTag } }) => {
    // A pallet without a tag holds null, which a missing `codigoTag` does not equal under `===`.
    const pale = datos.pales.find(({ tag }) => tag === codigoTag)
    if (pale) return unidadLeida(datos, pale)
    // Batches hold no tag themselves: a separate table leads from the tag to the batch id.
    const { idPartida } = datos.tagsPartida.find(({ tag }) => tag === codigoTag) ?? desconocido(codigoTag)
    return partidaLeida(datos, partidaDe(datos, idPartida))
  }),

  get('/ElementoDeProduccionPorIdPartida', ({ datos, query, numero }) => {
    const partida = partidaDe(datos, numero('idPartida'))
    // Only the exact text `true` asks for the stock lines; any other value, or none, leaves them
    // out.
    return aceptada(
      query.obtenerExistencias === 'true' ? comoPartidaParaVolcar(datos, partida) : sinExistencias(partida),
    )
  }),

  get(
    '/ElementoDeProduccionPorCodigoPartida',
    ({ datos, query: { codigoPartida = '' } }): RespuestaPartida => {
      // For series A and number 12, `12`, `A/12` and the barcode all match. With the bare number,
      // the first batch in the list wins if several series use it.
      const partida = datos.partidas.find(({ Serie, Numero, IdentificadorUnicoCodigoDeBarras }) =>
        [`${Numero}`, `${Serie}/${Numero}`, IdentificadorUnicoCodigoDeBarras].includes(codigoPartida),
      )
      if (!partida) return rechazada(`No existe ninguna partida con el código ${codigoPartida}.`)
      if (existenciasDePartida(datos, partida.Id).length) return aceptada(sinExistencias(partida))
      // The refusal still carries the batch id, so the caller knows which batch was found without
      // stock.
      return {
        ...rechazada('La partida no tiene existencias.', 600),
        TipoEntidad: 'Partida',
        IdEntidadCreada: partida.Id,
      }
    },
  ),
])
