import { sameRecord } from '@tillora/common/entidad'
import { EstadoPosicion, type LineaExpedicion, type PosicionPale } from '@tillora/common/sales/expedicion'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'

/** A slot that holds a pallet. */
export interface PaleRow extends PosicionPale {
  UnidadContenedora: UnidadContenedora
  /** The slot belongs to the related load. */
  disabled: boolean
}

const relatedOf = (linea: LineaExpedicion) => linea.RelacionesConOtrasCargas?.[0]?.Desglose ?? []

/** The line's loaded pallets or its reserved ones, followed by those of its first related load. */
export function rowsOf(linea: LineaExpedicion, list: 'loaded' | 'reserved') {
  const rows = (posiciones: PosicionPale[], disabled: boolean) =>
    posiciones.flatMap(({ UnidadContenedora, ...posicion }): PaleRow[] =>
      UnidadContenedora && (posicion.Estado === EstadoPosicion.Cargada) === (list === 'loaded')
        ? [{ ...posicion, UnidadContenedora, disabled }]
        : [],
    )
  const own = rows(linea.Desglose, false)
  return [...own, ...rows(relatedOf(linea), true).filter(row => !own.some(({ Id }) => Id === row.Id))]
}

/** `chosen`: the slots that are meant for other pallets already. */
export const firstFreeOf = ({ Desglose }: LineaExpedicion, chosen?: ReadonlySet<number>) =>
  Desglose.find(
    ({ Id, Estado, UnidadContenedora }) =>
      Estado === EstadoPosicion.Pendiente && !UnidadContenedora && !chosen?.has(Id),
  )

/** The line with this change to the slot of that `Id`. A slot that it does not know takes the first free place. */
export function withPosicion(
  linea: LineaExpedicion,
  change: Partial<PosicionPale> & { Id: number },
): LineaExpedicion {
  const isKnown = [...linea.Desglose, ...relatedOf(linea)].some(({ Id }) => Id === change.Id)
  const id = isKnown || !change.UnidadContenedora ? change.Id : firstFreeOf(linea)?.Id
  const changed = (posiciones: PosicionPale[]) =>
    posiciones.map(posicion => (posicion.Id === id ? { ...posicion, ...change } : posicion))
  return {
    ...linea,
    Desglose: id === undefined ? [...linea.Desglose, change as PosicionPale] : changed(linea.Desglose),
    RelacionesConOtrasCargas: linea.RelacionesConOtrasCargas?.map(otra => ({
      ...otra,
      Desglose: changed(otra.Desglose),
    })),
  }
}

/** An order may have two lines of one order line, or of one customer, address and product. */
export const isForSame = (linea: LineaExpedicion, wanted: LineaExpedicion) =>
  (wanted.LineaPedidoVenta
    ? (['LineaPedidoVenta'] as const)
    : (['Cliente', 'Direccion', 'Producto'] as const)
  ).every(field => sameRecord(linea[field], wanted[field]))

/** A line with an `Id` is never replaced by its twin. */
export const findLinea = (lineas: LineaExpedicion[], wanted: LineaExpedicion) =>
  lineas.find(linea => (wanted.Id ? sameRecord : isForSame)(linea, wanted))
