/*
 * Turns stored auction records into the objects the app receives. `comoListin` resolves a
 * listing's ids through the other functions and builds the batch of each line with `comoPartida`,
 * which counts the packages left over all listings. An answer therefore shows the state at the
 * moment it is built, and must be built after a change, not before.
 */
import type {
  ArticuloSubasta,
  ClienteSubasta,
  ListinBreve,
  ListinVenta,
  PartidaSubasta,
} from '@tillora/common/sales/subasta'
import type { Datos } from '../../data'
import { articuloDe, clienteDe, partidaDe, porId, redondear, sumar } from '../../packing/buscar'
import { comoLineaPedidoVenta } from '../../packing/respuestasPedido'
import type { LineaPedido } from '../../packing/tipos'
import { rechazar } from '../../route'
import type { EntradaSubasta, Listin } from './records'

/** Whom the demo users sell for. */
export const VENDEDOR = { Id: 50001, Codigo: 'V01' }

/**
 * Refuses a batch without an auction entry, so callers can use the result without a check.
 */
export const entradaDe = ({ entradasSubasta }: Datos, id: number) =>
  entradasSubasta.find(({ idPartida }) => idPartida === id) ??
  rechazar('La partida no ha entrado en subasta.')

/**
 * Callers choose what counts by the listings they pass: all of them, those of other sales, or a
 * single one.
 */
export const lineasDePartida = (listines: Listin[], id: number) =>
  listines.flatMap(({ lineas }) => lineas).filter(({ idPartida }) => idPartida === id)

export const comoArticulo = (datos: Datos, id: number): ArticuloSubasta => {
  // An article the auction does not know leaves both fields undefined instead of failing.
  const { Bloqueos, ArticuloAgro } = porId(datos.articulosSubasta, id) ?? {}
  return { ...articuloDe(datos, id, 'Producto'), Bloqueos, ArticuloAgro }
}

/**
 * The buyer's own fields are spread last and win; a customer who is no buyer adds nothing.
 */
export const comoCliente = (datos: Datos, id: number): ClienteSubasta => ({
  ...clienteDe(datos, id),
  ...porId(datos.compradores, id),
})

/**
 * Copies field by field to keep the stored `idsCliente` and `autorizados` out of the answer.
 */
export const comoCorredor = ({ Id, Codigo, NombreAuxiliar }: Datos['corredores'][number]) => ({
  Id,
  Codigo,
  NombreAuxiliar,
})

export function comoPartida(
  datos: Datos,
  { idPartida, Fecha, unidades, kilosPorEnvase }: EntradaSubasta,
): PartidaSubasta {
  const { Id, Serie, Numero, Articulo = null, IdEnvaseEntrada = 0 } = partidaDe(datos, idPartida)
  // Subtracts the lines of all listings, including the one being shown. Units of 40 and 40 with
  // lines of 30 and 10 leave 40 packages; at 12.5 kilos each, `PesoNeto` is 500. The weights typed
  // on the lines play no part in this.
  const Envases = sumar(unidades, Number) - sumar(lineasDePartida(datos.listines, Id), ({ bultos }) => bultos)
  const IdentificadorUnicoCodigoBarras = `${Numero}`.padStart(7, '0')
  return {
    Id,
    Serie,
    Numero,
    Fecha,
    Articulo,
    IdEnvaseEntrada,
    IdentificadorUnicoCodigoBarras,
    Envases,
    PesoNeto: redondear(Envases * kilosPorEnvase),
  }
}

/**
 * Repeats the order's `Fecha` under the name `FechaPedido`; the other order fields stay.
 */
export const comoLineaPedido = (datos: Datos, linea: LineaPedido) => ({
  ...comoLineaPedidoVenta(datos, linea),
  PedidoVenta: { ...linea.PedidoVenta, FechaPedido: linea.PedidoVenta.Fecha },
})

/**
 * Lines go out with `Estado` 1, the mark by which `guardarListin` keeps a line that comes back
 * unchanged. An id that is not found, such as the 0 for none, ends as null for the broker, cause
 * and order line.
 */
export function comoListin(datos: Datos, listin: Listin): ListinVenta {
  const corredor = porId(datos.corredores, listin.idCorredor)
  const lineaPedido = porId(datos.lineasPedido, listin.idLineaPedido)
  return {
    Id: listin.Id,
    Serie: 'LV',
    Numero: listin.Numero,
    Precio: listin.Precio,
    Corte: listin.Corte,
    Observaciones: listin.Observaciones,
    EstadoListin: listin.EstadoListin,
    Autorizado: listin.Autorizado,
    Centro: { Id: 1 },
    Vendedor: { ...VENDEDOR, Id: listin.idVendedor },
    Articulo: comoArticulo(datos, listin.idArticulo),
    Cliente: listin.idCliente ? comoCliente(datos, listin.idCliente) : null,
    Corredor: corredor ? comoCorredor(corredor) : null,
    CausaSinVender: porId(datos.causasSinVender, listin.idCausa) ?? null,
    LineaPedidoVenta: lineaPedido ? comoLineaPedido(datos, lineaPedido) : null,
    Lineas: listin.lineas.map(({ Id, idPartida, bultos, kilos }) => ({
      Id,
      Estado: 1,
      Partida: comoPartida(datos, entradaDe(datos, idPartida)),
      BultosVendidos: bultos,
      CantidadVendida: kilos,
    })),
  }
}

/** A save and the search for an equal listing tell no more than this. */
export function comoListinBreve(datos: Datos, listin: Listin): ListinBreve {
  const { Id, EstadoListin, Precio, Lineas } = comoListin(datos, listin)
  return { Id, EstadoListin, Precio, Lineas }
}
