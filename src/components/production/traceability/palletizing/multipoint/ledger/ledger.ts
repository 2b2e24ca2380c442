import { sameRecord, type ConId } from '@tillora/common/entidad'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type {
  EnvasadoEnPunto,
  PaleEnRetrabajo,
  PedidoDePunto,
  PedidoEnPunto,
  UbicacionEnPunto,
} from '@tillora/common/traceability/multipunto'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { puntoWithUbicacion } from '@/components/production/traceability/palletizing/points/puntoUbicacion'
import { breakDownExistencias, contenidoOf } from './existencias'
import { addedSince, include, subtract, remove, totalsOf } from './mercancia'

/** What only the device knows about the points of every line. Lists and entries are replaced, never changed. */
export interface Ledger {
  mercancia: MercanciaIncluidaEnPale[]
  envasados: EnvasadoEnPunto[]
  pedidos: PedidoEnPunto[]
  ubicaciones: UbicacionEnPunto[]
}

type AtPunto = { PuntoPaletizado: PuntoPaletizado }

export const entryOf = <Entry extends AtPunto>(list: Entry[], punto: PuntoPaletizado) =>
  list.find(({ PuntoPaletizado }) => PuntoPaletizado.Id === punto.Id)

const withoutPunto = <Entry extends AtPunto>(list: Entry[], punto: PuntoPaletizado) =>
  list.filter(({ PuntoPaletizado }) => PuntoPaletizado.Id !== punto.Id)

const withEntry = <Entry extends AtPunto>(list: Entry[], entry: Entry) => [
  ...withoutPunto(list, entry.PuntoPaletizado),
  entry,
]

export type Station = ReturnType<typeof stationOf>

/** A point with all that the ledger holds for it. */
export function stationOf(ledger: Ledger, punto: PuntoPaletizado) {
  const mercancia = ledger.mercancia.filter(({ PuntoDePaletizado }) => PuntoDePaletizado.Id === punto.Id)
  const assignment = entryOf(ledger.envasados, punto)
  return {
    punto: puntoWithUbicacion(punto, ledger.ubicaciones),
    mercancia,
    totals: totalsOf(mercancia),
    envasado: assignment?.TipoEnvasadoElementoProduccion ?? null,
    capacidad: assignment?.CapacidadProductoPorEnvase ?? 1,
    paleEnRetrabajo: assignment?.PaleEnRetrabajo ?? null,
    pedido: entryOf(ledger.pedidos, punto)?.Pedido ?? null,
  }
}

/** Changes whenever quantities that were typed for this point would no longer mean the same. */
export const signatureOf = ({ punto, totals, envasado, capacidad }: Station) =>
  [punto.Id, totals.envases, totals.kilos, envasado?.Articulo.Id, envasado?.Envase.Id, capacidad].join()

/** The point's rework stays, unless another is given. */
export function assignEnvasado(
  ledger: Ledger,
  assignment: Omit<EnvasadoEnPunto, 'PaleEnRetrabajo'>,
  PaleEnRetrabajo = stationOf(ledger, assignment.PuntoPaletizado).paleEnRetrabajo,
) {
  ledger.envasados = withEntry(ledger.envasados, { ...assignment, PaleEnRetrabajo })
}

export function removeEnvasado(ledger: Ledger, punto: PuntoPaletizado) {
  ledger.envasados = withoutPunto(ledger.envasados, punto)
}

export function assignPedido(ledger: Ledger, punto: PuntoPaletizado, pedido: PedidoDePunto | null) {
  ledger.pedidos = pedido
    ? withEntry(ledger.pedidos, { PuntoPaletizado: punto, Pedido: { ...pedido } })
    : withoutPunto(ledger.pedidos, punto)
}

export function assignUbicacion(ledger: Ledger, punto: PuntoPaletizado, chosen: Ubicacion) {
  const isDefault = sameRecord(chosen, punto.UbicacionDefectoPalesProducidos)
  const Ubicacion = isDefault ? undefined : chosen
  ledger.ubicaciones = withEntry(ledger.ubicaciones, { PuntoPaletizado: punto, Ubicacion })
}

export function removeMercancia(ledger: Ledger, removed: MercanciaIncluidaEnPale[]) {
  ledger.mercancia = remove(ledger.mercancia, removed)
}

export type Finish = ReturnType<typeof finishOf>

/** What a finish sends. The point's location may have changed since the goods were entered. */
export const finishOf = ({ punto, mercancia, envasado, pedido }: Station) => ({
  punto,
  mercancia: mercancia.map(registro => ({ ...registro, PuntoDePaletizado: punto })),
  idTipoPale: envasado?.Pale?.Id ?? 0,
  idPedido: pedido?.IdPedidoVenta ?? 0,
  idLineaPedido: pedido?.IdLineaPedidoVenta ?? 0,
})

const palesEnERP = ({ PalesEnERP, CantidadPalet }: PedidoDePunto) => PalesEnERP ?? CantidadPalet

/** With its last pallet an order has ended. */
const assignUnlessEnded = (ledger: Ledger, punto: PuntoPaletizado, pedido: PedidoDePunto) =>
  assignPedido(ledger, punto, pedido.CantidadPalet > 0 ? pedido : null)

/** The ERP has made the pallet: its goods go, and its order has one less to make. */
export function settleAsMade(ledger: Ledger, { punto, mercancia, idLineaPedido }: Finish) {
  ledger.mercancia = subtract(ledger.mercancia, mercancia)

  const { pedido } = stationOf(ledger, punto)
  if (pedido?.IdLineaPedidoVenta !== idLineaPedido) return
  const CantidadPalet = pedido.CantidadPalet - 1
  assignUnlessEnded(ledger, punto, { ...pedido, CantidadPalet, PalesEnERP: palesEnERP(pedido) })
}

/**
 * `before` is the order as it was before its last pallet was made, or deleted. The ERP may count as well, or go on
 * telling what was planned: only a figure that has changed knows better, as when the planner has raised the order.
 */
export function recountPedido(
  ledger: Ledger,
  punto: PuntoPaletizado,
  before: PedidoDePunto,
  CantidadPalet: number,
) {
  if (CantidadPalet !== palesEnERP(before))
    assignUnlessEnded(ledger, punto, { ...before, CantidadPalet, PalesEnERP: undefined })
}

/** Gives the point what the ERP has on the reopened pallet now. What was added to it here stays. */
export function takeOver(
  ledger: Ledger,
  LineaDeProduccion: ConId,
  punto: PuntoPaletizado,
  pale: PaleEnRetrabajo,
  existencias: Existencia[],
) {
  const breakdown = breakDownExistencias(existencias)
  const assignment = entryOf(ledger.envasados, punto)
  if (!breakdown || !assignment) return
  assignEnvasado(ledger, assignment, { ...pale, Contenido: contenidoOf(existencias) })
  const own = stationOf(ledger, punto).mercancia
  const others = ledger.mercancia.filter(registro => !own.includes(registro))
  ledger.mercancia = breakdown.mercancia
    .map(registro => ({ LineaDeProduccion, PuntoDePaletizado: punto, ...registro }))
    .reduce(include, [...others, ...addedSince(own)])
}

export const isInRetrabajo = (ledger: Ledger, idPale: number) =>
  ledger.envasados.some(({ PaleEnRetrabajo }) => PaleEnRetrabajo?.Id === idPale)

/** `mercancia` leaves with the pallet: what was sent, or all that the point holds when the rework is dropped. */
export function endRetrabajo(ledger: Ledger, punto: PuntoPaletizado, mercancia: MercanciaIncluidaEnPale[]) {
  ledger.mercancia = subtract(ledger.mercancia, mercancia)
  const { pedido, paleEnRetrabajo } = stationOf(ledger, punto)
  const assignment = (pedido && paleEnRetrabajo?.EnvasadoAnterior) ?? entryOf(ledger.envasados, punto)
  if (assignment) assignEnvasado(ledger, assignment, null)
}
