/*
 * Finds, creates and saves sales listings in the in-memory data. `guardarListin` checks the
 * request, keeps the lines already stored and has `repartir` turn new ones into lines per logistic
 * unit. It then writes the values onto the stored listing or hands them to `crearListin`.
 */
import { TipoVentaBloqueo } from '@tillora/common/enums'
import type { ListinVentaRequest } from '@tillora/common/sales/subasta'
import type { Datos } from '../../data'
import { porId, redondear, siguienteId, sumar } from '../../packing/buscar'
import { rechazar } from '../../route'
import type { Listin } from './records'
import { entradaDe, lineasDePartida, VENDEDOR } from './respuestas'

export const listinDe = ({ listines }: Datos, id: number) =>
  porId(listines, id) ?? rechazar('El listín no existe.')

/** Spreads the packages over the batch's logistic units, as far as the other listings have left any. */
export function repartir(datos: Datos, idListin: number, idPartida: number, bultos: number, kilos?: number) {
  const { unidades, kilosPorEnvase } = entradaDe(datos, idPartida)
  // The listing being saved is left out, so the packages it already holds count as free for it.
  const ajenas = lineasDePartida(
    datos.listines.filter(({ Id }) => Id !== idListin),
    idPartida,
  )
  // The index here is the `unidad` that lines refer to, so the order of `unidades` matters.
  const libres = unidades.map(
    (total, unidad) =>
      total -
      sumar(
        ajenas.filter(linea => linea.unidad === unidad),
        linea => linea.bultos,
      ),
  )
  if (bultos > sumar(libres, Number))
    rechazar(`La partida sólo tiene ${sumar(libres, Number)} envases disponibles.`)

  // `kilos` is the weight of all `bultos` together. A typed 0 counts as a weight; undefined falls
  // back to the batch's average per package.
  const peso = kilos === undefined ? kilosPorEnvase : kilos / bultos
  // Fills the units in order, each taking what the ones before it could not hold. With 10, 4 and 8
  // free, 12 packages give 10 and 2; the third unit gets min(8, 12 - 14) = -2 and so no line.
  return libres.flatMap((libre, unidad) => {
    const parte = Math.min(libre, bultos - sumar(libres.slice(0, unidad), Number))
    return parte > 0
      ? { Id: siguienteId(datos), idPartida, unidad, bultos: parte, kilos: redondear(parte * peso) }
      : []
  })
}

export function crearListin(datos: Datos, valores: Pick<Listin, 'idVenta' | 'idArticulo'> & Partial<Listin>) {
  // The first listing gets number 101, later ones the highest plus one. `valores` is spread last
  // and overrides the defaults.
  const listin: Listin = {
    Id: siguienteId(datos),
    Numero: Math.max(100, ...datos.listines.map(({ Numero }) => Numero)) + 1,
    idVendedor: VENDEDOR.Id,
    idCliente: 0,
    idCorredor: 0,
    idCausa: 0,
    idLineaPedido: 0,
    Autorizado: null,
    Precio: 0,
    Corte: '',
    Observaciones: '',
    EstadoListin: 0,
    lineas: [],
    ...valores,
  }
  datos.listines.push(listin)
  return listin
}

/** Lines with `Estado` 1 stay, one with 0 replaces those of its batch, and those that are not sent go. */
export function guardarListin(datos: Datos, body: ListinVentaRequest) {
  const venta = porId(datos.ventasSubasta, body.Venta?.Id ?? 0) ?? rechazar('La venta no existe.')
  if (venta.Bloqueo > TipoVentaBloqueo.BloqueoEntradas) rechazar('La venta está bloqueada.')
  if (!body.Cliente && !body.CausaSinVender?.Id)
    rechazar('El listín necesita un cliente o una causa sin vender.')
  // An `Id` of 0 means a new listing.
  const antes = body.Id ? listinDe(datos, body.Id) : undefined

  // Built completely before anything is assigned, so a line that is refused leaves the stored
  // listing as it was.
  const valores = {
    idVenta: venta.Id,
    idVendedor: body.Vendedor?.Id ?? 0,
    idArticulo: body.Articulo.Id,
    idCliente: body.Cliente?.Id ?? 0,
    idCorredor: body.Corredor?.Id ?? 0,
    idCausa: body.CausaSinVender?.Id ?? 0,
    idLineaPedido: body.LineaPedidoVenta?.Id ?? 0,
    Autorizado: body.Autorizado ?? null,
    Precio: body.Precio,
    Corte: body.Corte ?? '',
    Observaciones: body.Observaciones ?? '',
    EstadoListin: body.EstadoListin,
    lineas: (body.Lineas ?? []).flatMap(({ Id, Estado, Partida, BultosVendidos, CantidadVendida }) =>
      Estado
        ? (porId(antes?.lineas ?? [], Id) ?? rechazar('Otro puesto ha cambiado el listín.'))
        : repartir(datos, body.Id, Partida.Id, BultosVendidos, CantidadVendida),
    ),
  }
  // `valores` has neither `Id` nor `Numero`, so a saved listing keeps both and stays the same
  // object in `datos.listines`.
  return antes ? Object.assign(antes, valores) : crearListin(datos, valores)
}
