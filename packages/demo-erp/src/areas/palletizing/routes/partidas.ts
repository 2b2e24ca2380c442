/*
 * Lists the batches dumped at production lines and palletizing points, ends them, and marks them
 * out of use per order. The rows are built from `Volcado` records, while the kilos shown come from
 * totals over the whole batch. Reads go through `recientes` or the consumption list; the two
 * writing routes change the same records, which alters what the next read returns.
 */
import type {
  PartidaEnPuntoDevolcado,
  PartidaVolcadaSegunConsumo,
} from '@tillora/common/traceability/partida'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type { Casa } from '../../../packing/seeds'
import { lineaPedidoDe, partidaDe, porId, sumar } from '../../../packing/buscar'
import { kilosConfeccionados } from '../../../packing/existencias'
import { ahora } from '../../../packing/fechas'
import { comoLineaPedidoVenta } from '../../../packing/respuestasPedido'
import type { Volcado } from '../../../packing/tipos'
import { esActivo, puntoVolcadoDe, volcadosDeLinea, volcadosDePunto } from '../../../packing/volcados'
import { aceptada, below, get, post, rechazada, rechazar, type Peticion } from '../../../route'

/**
 * Counts every dump of the batch, wherever it took place. Two dumps of 300 and 200 kilos therefore
 * both show 500, so the rows of one batch must not be added together.
 */
const kilosVolcados = (casa: Casa, idPartida: number) =>
  sumar(casa.volcados, volcado => (volcado.idPartida === idPartida ? volcado.kilos : 0))

/**
 * The state date follows the state: the start while the dump is active, the end once it is
 * finished. A dump without a known pallet gives null for `EntidadVolcada`. Both kilo figures
 * belong to the batch and not to this dump.
 */
function comoPartidaVolcada(casa: Casa, volcado: Volcado): PartidaEnPuntoDevolcado {
  const { Id, Lote, idPartida } = volcado
  const pale = porId(casa.pales, volcado.idPale)
  return {
    Id,
    Lote,
    Activa: esActivo(volcado),
    Partida: partidaDe(casa, idPartida),
    PuntoVolcado: puntoVolcadoDe(casa, volcado.idPuntoVolcado),
    FechaEstado: esActivo(volcado) ? volcado.FechaInicio : volcado.FechaFin,
    EntidadVolcada: pale ? { NumeroSerie: pale.NumeroSerie } : null,
    EsPartidaDeEntrada: true,
    DatosOrigen: [],
    PesoVolcado: kilosVolcados(casa, idPartida),
    CantidadConfeccionada: kilosConfeccionados(casa, idPartida),
  }
}

function comoPartidaSegunConsumo(casa: Casa, volcado: Volcado): PartidaVolcadaSegunConsumo {
  const Partida = partidaDe(casa, volcado.idPartida)
  // What is available is the difference between the two batch totals: 500 dumped and 320 packed
  // leave 180. Nothing here holds it at 0 when more was packed than dumped.
  const [volcados, confeccionados] = [kilosVolcados(casa, Partida.Id), kilosConfeccionados(casa, Partida.Id)]
  return {
    Partida,
    Articulo: Partida.Articulo!,
    PuntoVolcado: puntoVolcadoDe(casa, volcado.idPuntoVolcado),
    FechaVolcado: volcado.FechaInicio,
    FueraUso: volcado.fueraUso,
    Detalle: volcado.pedidos.map(({ idLineaPedido, fueraUso }) => ({
      LineaPedidoVenta: comoLineaPedidoVenta(casa, lineaPedidoDe(casa, idLineaPedido)),
      FueraUso: fueraUso,
    })),
    CantidadVolcada: volcados,
    CantidadConfeccionada: confeccionados,
    CantidadDisponible: sumar([volcados, -confeccionados], Number),
  }
}

/**
 * Makes a handler from a finder and the name of the parameter that holds its id, so lines and
 * points share one way of listing.
 */
const recientes =
  (volcadosDe: (casa: Casa, id: number) => Volcado[], clave: string) =>
  ({ datos, numero }: Peticion) => {
    const volcados = volcadosDe(datos, numero(clave))
    // The limit applies to finished dumps only, and active ones are all listed ahead of them. With
    // 2 active, 5 finished and a limit of 3 the answer has 5 rows. The finder's order decides
    // which finished ones are kept.
    const finalizados = volcados
      .filter(volcado => !esActivo(volcado))
      .slice(0, numero('cantidadPartidasFinalizadasRecuperar'))
    return aceptada(
      [...volcados.filter(esActivo), ...finalizados].map(volcado => comoPartidaVolcada(datos, volcado)),
    )
  }
const deLinea = recientes(volcadosDeLinea, 'idLineaProduccion')
const dePunto = recientes(volcadosDePunto, 'idPuntoPaletizado')

export const rutasPartidas = below('/api/Trazabilidad', [
  get('/Volcado/PartidasRecientesDeLaColaDeVolcado', deLinea),
  get('/Volcado/PartidasRecientesDeLaColaDeVolcadoXPuntoPaletizado', dePunto),
  get('/Volcado/UltimasPartidasVolcadasConInformacionDeKilosDisponibles', deLinea),
  get('/Volcado/UltimasPartidasVolcadasXPuntoPaletizadoConInformacionDeKilosDisponibles', dePunto),

  get('/Paletizado/ConsultaPartidasVolcadasSegunConsumo', ({ datos, numero }) =>
    aceptada(
      volcadosDePunto(datos, numero('idPuntoPaletizado'))
        .filter(esActivo)
        .map(volcado => comoPartidaSegunConsumo(datos, volcado)),
    ),
  ),

  get('/Paletizado/FinalizarPartidasActivasEnLaLineaDeProduccion', ({ datos, numero }) => {
    // The filtered list is complete before the first end date is written, so ending one dump does
    // not disturb the loop.
    for (const volcado of volcadosDeLinea(datos, numero('idLineaProduccion')).filter(esActivo))
      volcado.FechaFin = ahora()
    return aceptada()
  }),

  post<LineaPedidoVenta[] | null>(
    '/Paletizado/GestionarFueraUsoColaVolcado',
    ({ datos, query, numero, body }) => {
      const volcado = datos.volcados.find(
        fila =>
          esActivo(fila) &&
          fila.idPuntoVolcado === numero('idPuntoVolcado') &&
          fila.idPartida === numero('idPartida'),
      )
      if (!volcado) return rechazada('La partida no está activa en el punto de volcado.')
      // An empty or absent body stands for all the orders of the dump. An order that is not among
      // them rejects here, before any flag has been changed.
      const pedidos = body?.length
        ? body.map(
            ({ Id }) =>
              volcado.pedidos.find(fila => fila.idLineaPedido === Id) ??
              rechazar('La partida no se volcó para ese pedido.'),
          )
        : volcado.pedidos

      const fueraUso = query.fueraUso === 'true'
      for (const pedido of pedidos) pedido.fueraUso = fueraUso
      // The dump as a whole is out of use only when all its orders are. With two orders, marking
      // the first leaves it false and marking the second makes it true; putting either back in use
      // clears it again. A dump without orders simply takes the requested value, since `every` is
      // true for an empty list.
      volcado.fueraUso = fueraUso && volcado.pedidos.every(pedido => pedido.fueraUso)
      return aceptada()
    },
  ),
])
