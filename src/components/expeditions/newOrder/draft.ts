import {
  EstadoOrdenCarga,
  EstadoPosicion,
  type LineaExpedicion,
  type LineaPedidoDisponible,
  type OrdenCarga,
  type PosicionPale,
} from '@tillora/common/sales/expedicion'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'

export const newOrden = (): OrdenCarga => ({
  Serie: '',
  Numero: 0,
  Conductor: null,
  EstadoOrdenCarga: EstadoOrdenCarga.Pendiente,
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

/** A copy of the line, with free slots up to that count. */
export function filledUp(linea: LineaExpedicion, count = 0): LineaExpedicion {
  const free = Array.from({ length: count - linea.Desglose.length }, () => newPosicion())
  return { ...linea, Desglose: [...linea.Desglose, ...free] }
}

/** It takes all the pallets that no load has yet. Their number is negative when the loads have too many. */
export function lineaFor(disponible: LineaPedidoDisponible): LineaExpedicion {
  const { LineaPedidoVenta, CantidadPosicionesAsignadas, CantidadPalesCargados, CantidadPalesReservados } =
    disponible
  const pending =
    (LineaPedidoVenta.CantidadPales ?? 0) -
    (CantidadPosicionesAsignadas + CantidadPalesCargados + CantidadPalesReservados)
  return { LineaPedidoVenta, CantidadTotalPales: Math.max(pending, 0), CantidadPales: pending, Desglose: [] }
}

/** A new order like this one, without its pallets: none can stand on two orders. */
export const copyOf = (orden: OrdenCarga): OrdenCarga => ({
  ...orden,
  Id: 0,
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
