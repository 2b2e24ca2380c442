import { sameRecord } from '@tillora/common/entidad'
import { without } from '@tillora/common/objects'
import {
  EstadoOrdenCarga,
  EstadoPosicion,
  type LineaExpedicion,
  type LineaPedidoDisponible,
  type OrdenCarga,
  type PosicionPale,
} from '@tillora/common/sales/expedicion'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { isForSame } from '../loading/posiciones'
import { pedidoOf } from '../ordenCarga'

export const newOrden = (): OrdenCarga => ({
  Serie: '',
  Numero: 0,
  Conductor: null,
  EstadoOrdenCarga: EstadoOrdenCarga.Pendiente,
  FechaLlegada: null,
  FechaSalida: null,
  Id: 0,
  Lineas: [],
  Matricula: null,
  Matricula2: null,
  Observaciones: null,
  TotalPales: 0,
  TotalPalesCargados: 0,
  Transportista: null,
  MuelleCarga: null,
  Dni: null,
  Temperatura: null,
})

export const newPosicion = (UnidadContenedora: UnidadContenedora | null = null): PosicionPale => ({
  Estado: EstadoPosicion.Pendiente,
  Id: 0,
  UnidadContenedora,
})

export const holdsPale = ({ Desglose }: LineaExpedicion, { Id }: UnidadContenedora) =>
  Desglose.some(({ UnidadContenedora }) => UnidadContenedora?.Id === Id)

/** A mixed pallet serves two products, but only one customer at one address. */
export const canSharePale = (linea: LineaExpedicion, other: LineaExpedicion) =>
  sameRecord(linea.Cliente, other.Cliente) &&
  sameRecord(linea.Direccion, other.Direccion) &&
  !sameRecord(linea.Producto, other.Producto)

/** The pallets that a new line asks for. */
const countOf = ({ CantidadPales, CantidadTotalPales }: LineaExpedicion) =>
  CantidadPales ?? CantidadTotalPales

/** Whether the user has said how many pallets of the sales order this load takes, or which. */
export const hasChosenPales = (linea: LineaExpedicion) =>
  countOf(linea) !== linea.CantidadTotalPales ||
  linea.Desglose.some(({ UnidadContenedora }) => UnidadContenedora)

/** A copy of the line, with free slots up to that count. */
export function filledUp(linea: LineaExpedicion, count = countOf(linea)): LineaExpedicion {
  const free = Array.from({ length: count - linea.Desglose.length }, () => newPosicion())
  return { ...linea, Desglose: [...linea.Desglose, ...free] }
}

/** A new line takes all the pallets that no load has yet: a negative number when the loads have too many. */
export function lineaFor(disponible: LineaPedidoDisponible): LineaExpedicion {
  const { LineaPedidoVenta, CantidadPosicionesAsignadas, CantidadPalesCargados, CantidadPalesReservados } =
    disponible
  const pending =
    (LineaPedidoVenta.CantidadPales ?? 0) -
    (CantidadPosicionesAsignadas + CantidadPalesCargados + CantidadPalesReservados)
  return { LineaPedidoVenta, CantidadTotalPales: Math.max(pending, 0), CantidadPales: pending, Desglose: [] }
}

/** "2 × A/4603-1 Halles du Midi" */
export const summaryOf = (lineas: LineaExpedicion[]) =>
  lineas
    .map(linea => {
      const { LineaPedidoVenta: pedido, Cliente, Producto } = linea
      const goods = pedido ? pedidoOf(pedido) : Producto?.Nombre
      return `${countOf(linea)} × ${goods} ${(pedido?.PedidoVenta.Cliente ?? Cliente)?.Nombre ?? ''}`
    })
    .join('\n')

export const linesWithout = (lineas: LineaExpedicion[], taken: LineaExpedicion[]) =>
  without(lineas, taken, isForSame)

/** A new order like this one, without its pallets: none can stand on two orders. */
export const copyOf = (orden: OrdenCarga): OrdenCarga => ({
  ...orden,
  Id: 0,
  FechaLlegada: null,
  TotalPalesCargados: 0,
  Lineas: orden.Lineas?.map(linea =>
    filledUp(
      {
        ...linea,
        Id: 0,
        Expedicion: null,
        CantidadTotalCargada: 0,
        Desglose: [],
        RelacionesConOtrasCargas: [],
      },
      linea.Desglose.length,
    ),
  ),
})
