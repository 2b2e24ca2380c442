import type { AlbaranVenta, DocumentoCMR, OrdenCarga } from '@tillora/common/sales/expedicion'
import type { Imagen } from '@tillora/common/sales/firma'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Cliente, Direccion } from '../../packing/tipos'

export interface Posicion {
  Id: number
  Estado: number
  /** 0 while it is free. */
  idPale: number
  TemperaturaPale: number
}

export interface LineaCarga {
  Id: number
  /** 0 without sales order. */
  idLineaPedido: number
  Cliente: Cliente
  Direccion: Direccion | null
  Producto: Articulo
  posiciones: Posicion[]
  /** A line of another load, whose pallets travel with this one's. */
  idRelacionada?: number
}

export interface Carga extends Omit<OrdenCarga, 'Lineas' | 'TotalPales' | 'TotalPalesCargados'> {
  idCentro: number
  lineas: LineaCarga[]
  firmas: Imagen[]
  impresiones: number
  /** Why its state cannot be changed. */
  bloqueo?: string
}

export interface Albaran extends AlbaranVenta {
  idOrdenCarga: number
  idsPales: number[]
  cmr: DocumentoCMR
  impresiones: number
}
