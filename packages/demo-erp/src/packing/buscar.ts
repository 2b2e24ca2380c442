/*
 * Finds records of the packing house and holds the small sums that the other modules share.
 * Lookups come in two kinds: some return undefined when nothing fits, while others pass the miss
 * to `rechazar` with a message for the user, so that their callers need no check of their own.
 * They return the stored rows themselves, not copies, so a change to a result changes the house.
 */
import type { Casa } from './seeds'
import { rechazar } from '../route'

export const porId = <Row extends { Id: number }>(rows: Row[], id: number) => rows.find(({ Id }) => Id === id)

/**
 * Empty pieces are dropped, as `Number` would turn them into the id 0: `3,,7` gives 3 and 7, and a
 * missing text gives an empty list.
 */
export const idsDe = (texto = '') => texto.split(',').filter(Boolean).map(Number)

/** One sequence for all new records, so that the id of a deleted one is never given again. */
export const siguienteId = ({ contadores }: Casa) => ++contadores.id

/**
 * Three decimals, which is grams for kilos. It also clears the noise of binary fractions: 0.1 +
 * 0.2 becomes 0.3.
 */
export const redondear = (cantidad: number) => Math.round(cantidad * 1000) / 1000

export const sumar = <Row>(rows: Row[], valor: (row: Row) => number) =>
  redondear(rows.reduce((suma, row) => suma + valor(row), 0))

/**
 * Compares by identity, so pass the stored row and not a copy. Without the check, `indexOf` would
 * give -1 for a missing row and `splice` would remove the last one.
 */
export function quitar<Row>(rows: Row[], row: Row) {
  if (rows.includes(row)) rows.splice(rows.indexOf(row), 1)
}

export const lineaDe = ({ lineas }: Casa, id: number) =>
  porId(lineas, id) ?? rechazar('La línea de producción no existe.')

export const lineaDelPunto = ({ lineas }: Casa, idPunto: number) =>
  lineas.find(linea => porId(linea.PuntosDePaletizado ?? [], idPunto)) ??
  rechazar('El punto de paletizado no existe.')

/**
 * The `!` holds because `lineaDelPunto` has already refused a point that is on no line.
 */
export const puntoDe = (casa: Casa, id: number) =>
  porId(lineaDelPunto(casa, id).PuntosDePaletizado ?? [], id)!

export function comprobarPuntoDeLinea(casa: Casa, idPunto: number, idLinea: number) {
  if (lineaDelPunto(casa, idPunto).Id !== idLinea) rechazar('El punto de paletizado no pertenece a la línea.')
}

/**
 * A user without a line of their own gets the line with id 1.
 */
export const lineaPorDefecto = ({ lineas, lineasPorDefecto }: Casa, usuario: string) =>
  porId(lineas, lineasPorDefecto.find(fila => fila.usuario === usuario)?.idLinea ?? 1)

/**
 * The order matters: a type's index here is the number by which requests name it, so `2` means
 * `Producto`.
 */
export const TIPOS_ARTICULO = ['Palet', 'Envase', 'Producto'] as const

export const articulosDeTipo = ({ articulos }: Casa, tipo?: string) =>
  tipo && tipo !== '-1'
    ? articulos.filter(({ TipoArticulo }) => TipoArticulo === TIPOS_ARTICULO[Number(tipo)])
    : articulos

export const articuloDe = ({ articulos }: Casa, id: number, tipo: (typeof TIPOS_ARTICULO)[number]) =>
  articulos.find(({ Id, TipoArticulo }) => Id === id && TipoArticulo === tipo) ??
  rechazar(`El artículo ${id} no existe o no es de tipo ${tipo}.`)

export const fichaDe = ({ fichasEnvase }: Casa, id: number) =>
  fichasEnvase.find(({ idArticulo }) => idArticulo === id)

/**
 * A family that the farm grows in two crops comes out twice; one that is unknown is left out.
 */
export const familiasDeFinca = ({ cultivos, familias }: Casa, idFinca: number) =>
  cultivos
    .filter(cultivo => cultivo.idFinca === idFinca)
    .flatMap(({ idFamilia }) => porId(familias, idFamilia) ?? [])

/** The order line's own figure, else the product's, else the container's. */
export function kilosPorEnvase(casa: Casa, idProducto: number, idEnvase: number, idLineaPedido = 0) {
  const delPar = casa.capacidades.filter(fila => fila.idProducto === idProducto && fila.idEnvase === idEnvase)
  const fila =
    delPar.find(fila => fila.idLineaPedido === idLineaPedido) ?? delPar.find(fila => !fila.idLineaPedido)
  return fila?.kilos ?? Number(porId(casa.articulos, idEnvase)?.CantidadKilosPorEnvase ?? 0)
}

export const paleDe = ({ pales }: Casa, id: number) => porId(pales, id) ?? rechazar('El palé no existe.')

/** A barcode is no serial number, nor the other way round. */
export const palePor = ({ pales }: Casa, campo: 'NumeroSerie' | 'CodigoBarrasPale', codigo = '') =>
  pales.find(pale => pale[campo] === codigo) ?? rechazar(`No existe ningún palé con el código ${codigo}.`)

export const ubicacionDe = ({ ubicaciones }: Casa, id: number) =>
  porId(ubicaciones, id) ?? rechazar('La ubicación no existe.')

export const clienteDe = ({ clientes }: Casa, id: number) =>
  porId(clientes, id) ?? rechazar('El cliente no existe.')

export const pedidoDe = ({ pedidos }: Casa, id: number) =>
  porId(pedidos, id) ?? rechazar('El pedido no existe.')

export const partidaDe = ({ partidas }: Casa, id: number) =>
  porId(partidas, id) ?? rechazar('La partida no existe.')

export const lineaPedidoDe = ({ lineasPedido }: Casa, id: number) =>
  porId(lineasPedido, id) ?? rechazar('La línea de pedido no existe.')

export const registroEn = ({ registros }: Casa, idPunto: number) =>
  registros.find(registro => registro.idPunto === idPunto)

export const registroDelPale = ({ registros }: Casa, idPale: number) =>
  registros.find(registro => registro.idPale === idPale)

export const registroAbierto = (casa: Casa, idPunto: number) =>
  registroEn(casa, idPunto) ?? rechazar('No hay ningún palé en curso en el punto de paletizado.')

export const cajasDelPale = ({ cajas }: Casa, idPale: number) => cajas.filter(caja => caja.idPale === idPale)
