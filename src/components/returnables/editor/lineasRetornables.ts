import { findRecord } from '@tillora/common/entidad'
import type { Almacen } from '@tillora/common/entorno'
import type {
  LineaRetornable,
  PedidoArticuloRetornable,
  PedidoArticuloRetornableLinea,
  Retornable,
} from '@tillora/common/sales/retornables'
import type { Articulo } from '@tillora/common/traceability/articulo'
import {
  TipoEstadoPedidoArticuloRetornableLinea as Estado,
  TipoMovimientoArticRetornables,
} from '@tillora/common/enumsRetornables'
import { isReturnableOrder, isReturnableOrderLine } from '../retornable'

/** What the line popup edits. */
export interface LineaForm {
  tipo: number
  articulo: Articulo | null
  almacen: Almacen | null
  cantidad: number | null
  concepto: string | null
}

export const lineasOf = (record?: Retornable): LineaRetornable[] => record?.Lineas ?? []

/** Where a line stands by now. Those added here have no `Id`, and stay behind the ERP's. -1 when it is gone. */
export function placeNow(lineas: LineaRetornable[], before: LineaRetornable[], at: number) {
  const Id = before[at]?.Id
  return Id ? lineas.findIndex(linea => linea.Id === Id) : at + lineas.length - before.length
}

const servedBy = (linea?: LineaRetornable) =>
  linea && 'Servido' in linea ? linea.Servido?.[0]?.LineaMovimientoArticuloRetornable : undefined

/** A line's own concept counts also when it is empty. */
const conceptoOf = (linea?: LineaRetornable) => linea?.Concepto ?? servedBy(linea)?.Concepto ?? ''

export const cantidadOf = (linea: LineaRetornable) =>
  isReturnableOrderLine(linea) ? linea.CantidadServida : linea.Cantidad

/** What is entered for an order's line can be taken back, unless earlier deliveries count in it. */
export const canBeTakenBack = (linea?: LineaRetornable) =>
  !!linea && isReturnableOrderLine(linea) && linea.CantidadServida > 0 && !linea.Servido?.length

export const formOf = (linea: LineaRetornable | undefined, almacen: Almacen | null): LineaForm => ({
  tipo: linea?.TipoMovimientoArticRetornable ?? TipoMovimientoArticRetornables.Entrega,
  articulo: linea?.Articulo ?? null,
  almacen: linea?.Almacen ?? almacen,
  cantidad: linea ? cantidadOf(linea) : 0,
  concepto: conceptoOf(linea),
})

/** The line as the form leaves it; a new one without `before`. */
export function lineaOf(form: LineaForm, isOfOrder: boolean, before?: LineaRetornable): LineaRetornable {
  const cantidad = form.cantidad ?? 0
  const edited = {
    TipoMovimientoArticRetornable: form.tipo,
    Almacen: form.almacen,
    Articulo: form.articulo,
    Concepto: form.concepto,
  }
  if (before && isReturnableOrderLine(before)) return { ...before, ...edited, CantidadServida: cantidad }

  const blank = {
    Id: 0,
    EstadoLinea: Estado.Pendiente,
    ...(isOfOrder && { Servido: [], Limite: 0, Saldo: 0 }),
  }
  // An order is served from `CantidadServida`, also in a line that was added here.
  return {
    ...(before ?? blank),
    ...edited,
    Cantidad: cantidad,
    ...(isOfOrder && { CantidadServida: cantidad }),
  }
}

/** The ERP drops the concepts of an order's lines. Lines added here share the `Id` 0, so they go by position. */
export function withConceptos(returned: PedidoArticuloRetornable, posted: PedidoArticuloRetornable) {
  const postedAs = (Id: number, position: number) =>
    Id ? posted.Lineas?.find(linea => linea.Id === Id) : posted.Lineas?.[position]
  const Lineas = returned.Lineas?.map((linea, position) => ({
    ...linea,
    Concepto: conceptoOf(postedAs(linea.Id, position)),
  }))
  return { ...returned, Lineas: Lineas ?? null }
}

/** Whether the rest of an order's line is handed over: how much that is follows from what others have served. */
const isRest = ({ Cantidad, CantidadServida }: PedidoArticuloRetornableLinea, before: LineaRetornable) =>
  CantidadServida === Cantidad && CantidadServida !== cantidadOf(before)

/** The ERP's lines as they are `now`, with what has been edited here, deleted and added since they were `before`. */
export function mergedLineas(
  now: LineaRetornable[],
  before: LineaRetornable[],
  here: LineaRetornable[],
  edited: ReadonlySet<number>,
) {
  const kept = now.flatMap(linea => {
    const [local, earlier] = [findRecord(here, linea), findRecord(before, linea)]
    if (!local) return earlier ? [] : linea
    const isOfOrder = isReturnableOrderLine(local)
    if (!edited.has(linea.Id)) {
      // These come only with the balances.
      const { Saldo, Limite, Concepto } = local
      const told = { ...linea, Saldo, Limite, Concepto: linea.Concepto ?? Concepto }
      // An order's goods leave from the warehouse that the page has chosen.
      return isOfOrder ? { ...told, Almacen: local.Almacen } : told
    }
    const { EstadoLinea } = linea
    if (!earlier || !isOfOrder) return { ...local, EstadoLinea }
    // An order's line tells what is served in all, so this delivery comes on top of the others.
    const served = cantidadOf(linea)
    const CantidadServida = isRest(local, earlier)
      ? Math.max(served, local.CantidadServida)
      : served + local.CantidadServida - cantidadOf(earlier)
    return { ...local, EstadoLinea, CantidadServida }
  })
  return [...kept, ...here.filter(({ Id }) => !Id)]
}

/** How much another copy of the record has of what was edited or deleted here, by its name. */
export const judgedIn =
  (before: LineaRetornable[], here: LineaRetornable[], edited: ReadonlySet<number>) => (copy: Retornable) =>
    Object.fromEntries(
      before.flatMap((linea, at) => {
        const [local, found] = [findRecord(here, linea), findRecord(lineasOf(copy), linea)]
        if (local && !edited.has(linea.Id)) return []
        const isPart = !!local && isReturnableOrderLine(local) && !isRest(local, linea)
        // A part comes on top of what others serve; but the same total there may be this very delivery.
        const seen = isPart && found && cantidadOf(found) !== cantidadOf(local) ? linea : found
        return [[`${at + 1}. ${linea.Articulo?.Nombre}`, seen && cantidadOf(seen)]]
      }),
    )

/** What a movement holds, or one that is made of an order with this much served `before`. */
export const movedIn = (record: Retornable, before?: Retornable) =>
  lineasOf(record)
    .flatMap(linea => {
      const earlier = isReturnableOrder(record) && findRecord(lineasOf(before), linea)
      const cantidad = cantidadOf(linea) - (earlier ? cantidadOf(earlier) : 0)
      return cantidad > 0 ? [linea.Articulo?.Id, linea.TipoMovimientoArticRetornable, cantidad].join(' ') : []
    })
    .sort()
    .join()

/** The first line of each article. */
export const balancesOf = (lineas: LineaRetornable[]) =>
  lineas.filter(
    (linea, position) =>
      linea.Articulo && lineas.findIndex(other => other.Articulo?.Id === linea.Articulo?.Id) === position,
  )

/** What has been served of an order is another delivery's: the next one leaves now. */
export function defaultDateOf(record: Retornable, field: 'FechaSalida' | 'FechaLlegada') {
  if (isReturnableOrder(record)) return idMovimientoOf(record) ? new Date() : record.Fecha
  return record[field] || record.Fecha
}

/** The movement whose signatures belong to the record; 0 when there is none. */
export function idMovimientoOf(record: Retornable) {
  if (!isReturnableOrder(record)) return record.Id
  return servedBy(record.Lineas?.find(({ Servido }) => Servido?.length))?.MovimientoArticRetornables?.Id ?? 0
}
