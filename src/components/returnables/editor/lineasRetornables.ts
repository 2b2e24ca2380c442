import { alikeIn, without } from '@tillora/common/objects'
import type { Almacen } from '@tillora/common/entorno'
import type { LineaRetornable, PedidoArticuloRetornable, Retornable } from '@tillora/common/sales/retornables'
import type { Articulo } from '@tillora/common/traceability/articulo'
import {
  TipoEstadoPedidoArticuloRetornableLinea as Estado,
  TipoMovimientoArticRetornables,
} from '@/js/enums/warehouse'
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

const servedBy = (linea?: LineaRetornable) =>
  linea && 'Servido' in linea ? linea.Servido?.[0]?.LineaMovimientoArticuloRetornable : undefined

/** A line's own counts also when it is empty. */
const conceptoOf = (linea?: LineaRetornable) => linea?.Concepto ?? servedBy(linea)?.Concepto ?? ''

export const cantidadOf = (linea: LineaRetornable) =>
  isReturnableOrderLine(linea) ? linea.CantidadServida : linea.Cantidad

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

function contentOf(linea: LineaRetornable) {
  const { tipo, articulo, almacen, cantidad, concepto } = formOf(linea, null)
  return JSON.stringify([tipo, articulo?.Id, almacen?.Id, cantidad, concepto])
}

/** The lines that the ERP does not have once it has stored `sent`. */
export const linesSince = (record: Retornable | undefined, sent: Retornable) =>
  without(lineasOf(record), lineasOf(sent), alikeIn(contentOf))

/** The first line of each article. */
export const balancesOf = (lineas: LineaRetornable[]) =>
  lineas.filter(
    (linea, position) =>
      linea.Articulo && lineas.findIndex(other => other.Articulo?.Id === linea.Articulo?.Id) === position,
  )

/** An order's are those of the movement that served its first line. */
export function defaultDateOf(record: Retornable, field: 'FechaSalida' | 'FechaLlegada') {
  const movimiento = isReturnableOrder(record)
    ? servedBy(record.Lineas?.[0])?.MovimientoArticRetornables
    : record
  return movimiento?.[field] || record.Fecha
}

/** The movement whose signatures belong to the record; 0 when there is none. */
export function idMovimientoOf(record: Retornable) {
  if (!isReturnableOrder(record)) return record.Id
  return servedBy(record.Lineas?.find(({ Servido }) => Servido?.length))?.MovimientoArticRetornables?.Id ?? 0
}
