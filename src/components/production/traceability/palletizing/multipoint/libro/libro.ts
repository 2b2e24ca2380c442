import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { EnvasadoEnPunto, FinSinConfirmar, PedidoEnPunto } from '@tillora/common/traceability/multipunto'
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { descontar, quitar, totalesDe } from './mercancia'

/** What only the device knows about the points of every line. Lists and entries are replaced, never changed. */
export interface Libro {
  mercancia: MercanciaIncluidaEnPale[]
  envasados: EnvasadoEnPunto[]
  pedidos: PedidoEnPunto[]
  sinConfirmar: FinSinConfirmar[]
}

type EnPunto = { PuntoPaletizado: PuntoPaletizado }

const entradaDe = <Entrada extends EnPunto>(lista: Entrada[], punto: PuntoPaletizado) =>
  lista.find(({ PuntoPaletizado }) => PuntoPaletizado.Id === punto.Id)

const sinPunto = <Entrada extends EnPunto>(lista: Entrada[], punto: PuntoPaletizado) =>
  lista.filter(({ PuntoPaletizado }) => PuntoPaletizado.Id !== punto.Id)

const conEntrada = <Entrada extends EnPunto>(lista: Entrada[], entrada: Entrada) => [
  ...sinPunto(lista, entrada.PuntoPaletizado),
  entrada,
]

export type Puesto = ReturnType<typeof puestoDe>

/** A point with all that the book holds for it. */
export function puestoDe(libro: Libro, punto: PuntoPaletizado) {
  const mercancia = libro.mercancia.filter(({ PuntoDePaletizado }) => PuntoDePaletizado.Id === punto.Id)
  const asignado = entradaDe(libro.envasados, punto)
  return {
    punto,
    mercancia,
    totales: totalesDe(mercancia),
    envasado: asignado?.TipoEnvasadoElementoProduccion ?? null,
    capacidad: asignado?.CapacidadProductoPorEnvase ?? 1,
    paleEnRetrabajo: asignado?.PaleEnRetrabajo ?? null,
    pedido: entradaDe(libro.pedidos, punto)?.Pedido ?? null,
    sinConfirmar: entradaDe(libro.sinConfirmar, punto) ?? null,
  }
}

/** Changes whenever quantities that were typed for this point would no longer mean the same. */
export const firmaDe = ({ punto, totales, envasado, capacidad }: Puesto) =>
  [punto.Id, totales.envases, totales.kilos, envasado?.Articulo.Id, envasado?.Envase.Id, capacidad].join()

/** The point's rework stays, unless another is given. */
export function asignarEnvasado(
  libro: Libro,
  asignado: Omit<EnvasadoEnPunto, 'PaleEnRetrabajo'>,
  PaleEnRetrabajo = puestoDe(libro, asignado.PuntoPaletizado).paleEnRetrabajo,
) {
  libro.envasados = conEntrada(libro.envasados, { ...asignado, PaleEnRetrabajo })
}

export function quitarEnvasado(libro: Libro, punto: PuntoPaletizado) {
  libro.envasados = sinPunto(libro.envasados, punto)
}

export function asignarPedido(
  libro: Libro,
  punto: PuntoPaletizado,
  pedido: PedidoPlanificadoParaPaletizado | null,
) {
  libro.pedidos = pedido
    ? conEntrada(libro.pedidos, { PuntoPaletizado: punto, Pedido: { ...pedido } })
    : sinPunto(libro.pedidos, punto)
}

/** Goods that are gone are no longer in doubt either. */
export function quitarMercancia(libro: Libro, quitados: MercanciaIncluidaEnPale[]) {
  libro.mercancia = quitar(libro.mercancia, quitados)
  libro.sinConfirmar = libro.sinConfirmar
    .map(fin => ({ ...fin, Mercancia: quitar(fin.Mercancia, quitados) }))
    .filter(({ Mercancia }) => Mercancia.length)
}

/** What a finish sends. The point's location may have changed since the goods were entered. */
export const finDe = ({ punto, mercancia, pedido }: Puesto): FinSinConfirmar => ({
  PuntoPaletizado: punto,
  Mercancia: mercancia.map(registro => ({ ...registro, PuntoDePaletizado: punto })),
  IdLineaPedidoVenta: pedido?.IdLineaPedidoVenta ?? 0,
})

export function anotarFin(libro: Libro, fin: FinSinConfirmar) {
  libro.sinConfirmar = conEntrada(libro.sinConfirmar, fin)
}

export function olvidarFin(libro: Libro, punto: PuntoPaletizado) {
  libro.sinConfirmar = sinPunto(libro.sinConfirmar, punto)
}

/** The ERP has made the pallet: its goods go, and its order has one less to make. */
export function darPorHecho(libro: Libro, fin: FinSinConfirmar) {
  const punto = fin.PuntoPaletizado
  libro.mercancia = descontar(libro.mercancia, fin.Mercancia)
  olvidarFin(libro, punto)

  const { pedido } = puestoDe(libro, punto)
  if (pedido?.IdLineaPedidoVenta !== fin.IdLineaPedidoVenta) return
  const CantidadPalet = pedido.CantidadPalet - 1
  asignarPedido(libro, punto, CantidadPalet > 0 ? { ...pedido, CantidadPalet } : null)
}

export const estaEnRetrabajo = (libro: Libro, idPale: number) =>
  libro.envasados.some(({ PaleEnRetrabajo }) => PaleEnRetrabajo?.Id === idPale)

/** `mercancia` leaves with the pallet: what was sent, or all that the point holds when the rework is dropped. */
export function terminarRetrabajo(
  libro: Libro,
  punto: PuntoPaletizado,
  mercancia: MercanciaIncluidaEnPale[],
) {
  libro.mercancia = descontar(libro.mercancia, mercancia)
  const asignado = entradaDe(libro.envasados, punto)
  if (asignado) asignarEnvasado(libro, asignado, null)
}
