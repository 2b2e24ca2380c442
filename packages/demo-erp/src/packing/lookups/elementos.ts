import type { Partida } from '@tillora/common/traceability/partida'
import type { RespuestaElementoProduccion, RespuestaPartida } from '@tillora/common/traceability/volcado'
import type { Casa } from '../seeds'
import { paleDe, partidaDe } from '../buscar'
import { existenciasDePartida } from '../existencias'
import { comoPartidaParaVolcar, comoUnidadParaVolcar } from '../respuestasVolcado'
import type { Pale } from '../tipos'
import { aceptada, below, get, rechazada, rechazar } from '../../route'

const unidadLeida = (casa: Casa, pale: Pale): RespuestaElementoProduccion => ({
  ...aceptada(),
  TipoBusquedaEntidad: 0,
  UnidadContenedora: comoUnidadParaVolcar(casa, pale),
  EstaEnExistencias: pale.Existencias.length > 0,
})

function partidaLeida(casa: Casa, partida: Partida): RespuestaElementoProduccion {
  const Partida = comoPartidaParaVolcar(casa, partida)
  return { ...aceptada(), TipoBusquedaEntidad: 1, Partida, EstaEnExistencias: Partida.Existencias.length > 0 }
}

const conExistencias = (casa: Casa, partida: Partida, obtener?: string) =>
  aceptada<Partida>(
    obtener === 'true' ? comoPartidaParaVolcar(casa, partida) : { ...partida, Existencias: [] },
  )

const desconocido = (codigo = '') => rechazar(`No existe ningún palé ni partida con el código ${codigo}.`)

export const rutasElementos = below('/api/Trazabilidad/Volcado', [
  get('/ArticuloNumeroSerieXId', ({ datos, numero }) =>
    unidadLeida(datos, paleDe(datos, numero('idArticuloNumeroSerie'))),
  ),

  get('/ArticuloNumeroSerieXNumeroSerie', ({ datos, query: { numeroSerie } }) =>
    unidadLeida(
      datos,
      datos.pales.find(pale => pale.NumeroSerie === numeroSerie) ?? desconocido(numeroSerie),
    ),
  ),

  get('/ElementoDeProduccionPorCodigoDeBarras', ({ datos, query: { codigoDeBarras } }) => {
    const pale = datos.pales.find(pale => pale.CodigoBarrasPale === codigoDeBarras)
    if (pale) return unidadLeida(datos, pale)
    const partida = datos.partidas.find(
      partida => partida.IdentificadorUnicoCodigoDeBarras === codigoDeBarras,
    )
    return partidaLeida(datos, partida ?? desconocido(codigoDeBarras))
  }),

  get('/ElementoDeProduccionPorCodigoTag', ({ datos, query: { codigoTag } }) => {
    const pale = datos.pales.find(({ tag }) => tag === codigoTag)
    if (pale) return unidadLeida(datos, pale)
    const { idPartida } = datos.tagsPartida.find(({ tag }) => tag === codigoTag) ?? desconocido(codigoTag)
    return partidaLeida(datos, partidaDe(datos, idPartida))
  }),

  get('/ElementoDeProduccionPorIdPartida', ({ datos, query, numero }) =>
    conExistencias(datos, partidaDe(datos, numero('idPartida')), query.obtenerExistencias),
  ),

  get(
    '/ElementoDeProduccionPorCodigoPartida',
    ({ datos, query: { codigoPartida = '', obtenerExistencias } }): RespuestaPartida => {
      const partida = datos.partidas.find(({ Serie, Numero, IdentificadorUnicoCodigoDeBarras }) =>
        [`${Numero}`, `${Serie}/${Numero}`, IdentificadorUnicoCodigoDeBarras].includes(codigoPartida),
      )
      if (!partida) return rechazada(`No existe ninguna partida con el código ${codigoPartida}.`)
      if (existenciasDePartida(datos, partida.Id).length)
        return conExistencias(datos, partida, obtenerExistencias)
      return {
        ...rechazada('La partida no tiene existencias.', 600),
        TipoEntidad: 'Partida',
        IdEntidadCreada: partida.Id,
      }
    },
  ),
])
