/*
 * Dumps pallets, parts of pallets or whole partidas at a point, and ties dumps to order lines. The
 * dumping routes all go through volcarEn, which moves the goods and then, on lines that make
 * lotes, puts each new dump in one. Two further routes only answer whether a dump would suit its
 * orders or leave an earlier partida behind, and change nothing.
 */
import type { ConId } from '@tillora/common/entidad'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { lineaPedidoDe, paleDe, partidaDe, siguienteId } from '../../packing/buscar'
import { existenciasDePartida } from '../../packing/existencias'
import { enHoraLocal } from '../../packing/fechas'
import { volcarPale, type Toma } from '../../packing/mercancias'
import { comoPartidaParaVolcar } from '../../packing/respuestasVolcado'
import type { Pale, Volcado } from '../../packing/tipos'
import { esActivo } from '../../packing/volcados'
import { aceptada, below, get, post, rechazada, rechazar } from '../../route'
import {
  colaDe,
  comprobarVolcadorDeLinea,
  lineaDelVolcador,
  VOLCADO,
  volcadoDe,
  volcadosEn,
} from './entradas'

function abrirLote(datos: Datos, idPunto: number) {
  // Ended lotes count too, so numbers go on rising at a point: after two lotes at 419 the next is
  // LV-419-3.
  const lotes = new Set(volcadosEn(datos, idPunto).flatMap(({ Lote }) => Lote?.Id ?? []))
  return { Id: siguienteId(datos), Codigo: `LV-${idPunto}-${lotes.size + 1}` }
}

/** The lote's entries are told apart by their time, so no two dumps share a second. */
function anotarEnLote(datos: Datos, volcado: Volcado) {
  // The new dump has no Lote yet, so it isn't among the others and can't clash with its own time
  // below.
  const otros = volcadosEn(datos, volcado.idPuntoVolcado).filter(({ Lote }) => Lote)
  // A lote is continued only through an active dump begun today. One left open from yesterday
  // isn't joined, and a new lote starts.
  const abierto = otros.find(otro => esActivo(otro) && dayjs().isSame(otro.FechaInicio, 'day'))
  volcado.Lote = abierto?.Lote ?? abrirLote(datos, volcado.idPuntoVolcado)
  // The loop goes on until the second is free: with others at 10:00:05 and 10:00:06, a dump at
  // 10:00:05 ends up at 10:00:07. The times are compared as text, so the new one must come out in
  // the stored format.
  while (otros.some(({ FechaInicio }) => FechaInicio === volcado.FechaInicio))
    volcado.FechaInicio = enHoraLocal(dayjs(volcado.FechaInicio).add(1, 'second'))
}

export function volcarEn(datos: Datos, idPunto: number, pale: Pale, toma?: Toma) {
  // Finding the line first refuses an unknown point before any goods are moved.
  const { GenerarLotesEnVolcado } = lineaDelVolcador(datos, idPunto)
  const volcados = volcarPale(datos, idPunto, pale, toma)
  // The dumps are taken one at a time, so the second finds the lote that the first has just
  // opened.
  if (GenerarLotesEnVolcado) for (const volcado of volcados) anotarEnLote(datos, volcado)
  return volcados
}

function asociar(datos: Datos, volcados: Volcado[], lineas: ConId[]) {
  // The order lines are looked up before any dump is changed.
  const ids = lineas.map(({ Id }) => lineaPedidoDe(datos, Id).Id)
  // The new list replaces the old one rather than adding to it, so an empty list removes the
  // dump's orders.
  for (const volcado of volcados)
    volcado.pedidos = ids.map(idLineaPedido => ({ idLineaPedido, fueraUso: false }))
  return aceptada()
}

const familiaDe = (datos: Datos, idPartida: number) => partidaDe(datos, idPartida).Articulo?.Familia

export const rutasVolcado = below(VOLCADO, [
  get('/ComprobarCompatibilidadVolcadoAPedido', ({ datos, numero, query }) => {
    // One order line of the same family is enough. With no lines at all the answer is a refusal.
    const familia = familiaDe(datos, numero('idPartida'))
    const lineas: ConId[] = JSON.parse(query.listaLineasPedidoVenta ?? '[]')
    return lineas.some(({ Id }) => lineaPedidoDe(datos, Id).envasado.Articulo.Familia?.Id === familia?.Id)
      ? aceptada()
      : rechazada(`Ninguno de los pedidos asociados lleva ${familia?.Nombre}.`)
  }),

  get('/ComprobarExistenciaPartidasFechaPrevia', ({ datos, numero }) => {
    const { Id, Numero } = partidaDe(datos, numero('idPartida'))
    // Earlier means a lower Numero in the same family with stock left. With the seeded fruit,
    // asking for 4104 is answered with 4101 while that still has stock.
    const anterior = datos.partidas.find(
      otra =>
        otra.Numero < Numero &&
        otra.Articulo?.Familia?.Id === familiaDe(datos, Id)?.Id &&
        existenciasDePartida(datos, otra.Id).length,
    )
    return anterior ? rechazada(`Queda por volcar la partida ${anterior.Numero}.`) : aceptada()
  }),

  get('/VolcarTodaLaMercanciaArticuloNumeroSerie', ({ datos, numero }) => {
    comprobarVolcadorDeLinea(datos, numero('idPuntoVolcado'), numero('idLineaProduccion'))
    const pale = paleDe(datos, numero('idArticuloNumeroSerie'))
    // The answer holds only the dumps just made, not the whole queue of the point.
    return aceptada(colaDe(datos, volcarEn(datos, numero('idPuntoVolcado'), pale)))
  }),

  get('/VolcarMercancia', ({ datos, numero }) => {
    comprobarVolcadorDeLinea(datos, numero('idPuntoVolcado'), numero('idLineaProduccion'))
    // The toma limits the dump to one partida and a number of envases, since a pallet may carry
    // several partidas.
    const toma = { idPartida: partidaDe(datos, numero('idPartida')).Id, envases: numero('cantidadEnvases') }
    volcarEn(datos, numero('idPuntoVolcado'), paleDe(datos, numero('idUnidadLogistica')), toma)
    return aceptada()
  }),

  get('/VolcarPartidaCompleta', ({ datos, numero }) => {
    const { Id: idPartida, Existencias } = comoPartidaParaVolcar(datos, partidaDe(datos, numero('idPartida')))
    // Without this check the loop below would do nothing and the request would still be accepted.
    if (!Existencias.length) rechazar('La partida no tiene existencias.', 600)
    // The Set visits each pallet once, even if the partida has several rows on it. The list was
    // made before the loop, so dumping doesn't alter it.
    for (const idPale of new Set(Existencias.map(linea => linea.IdUnidadLogistica!)))
      volcarEn(datos, numero('idPuntoVolcado'), paleDe(datos, idPale), { idPartida })
    return aceptada()
  }),

  post<{ LineasPedidoVenta: ConId[]; ColasVolcado: ConId[] }>(
    '/AsociarVolcadosXLineasPedidoVenta',
    ({ datos, body }) =>
      asociar(
        datos,
        body.ColasVolcado.map(({ Id }) => volcadoDe(datos, Id)),
        body.LineasPedidoVenta,
      ),
  ),

  post<ConId[]>('/AsociarLineasPedidoVentaVolcadoXUnidadLogistica', ({ datos, numero, body }) => {
    // The dumps come newest first, so this finds the pallet's latest one at the point. Its earlier
    // dumps keep their orders.
    const ultimo = volcadosEn(datos, numero('idPuntoVolcado')).find(
      ({ idPale }) => idPale === numero('idUnidadLogistica'),
    )
    return asociar(datos, [ultimo ?? rechazar('El palé no se ha volcado en este punto.')], body)
  }),
])
