import type { Almacen } from '../entorno'
import type { Articulo } from '../traceability/articulo'
import type { Transportista } from './expedicion'
import type { Imagen } from './firma'

export interface TitularCuenta {
  Id: number
  Codigo: string
  Sujeto?: { NombreCompleto: string } | null
}

export interface CuentaInventarioRetornable {
  Id: number
  CodigoCuenta: string
  NombreCuenta: string
  TipoCuenta: number
  Cuenta: TitularCuenta
  /** May be the holder itself. */
  CuentaFamiliar: TitularCuenta | null
}

export interface LineaMovimientoArticRetornables {
  Id: number
  Articulo: Articulo | null
  Almacen: Almacen | null
  TipoMovimientoArticRetornable: number
  EstadoLinea: number
  Cantidad: number
  /** Formatted text. The ERP has none for an order's line. */
  Concepto?: string | null
  /** Only the balance replies fill these two in. */
  Saldo?: number
  Limite?: number
}

export interface LineaServida {
  Concepto?: string | null
  MovimientoArticRetornables?: {
    Id: number
    FechaSalida?: string | null
    FechaLlegada?: string | null
  } | null
}

export interface PedidoArticuloRetornableLinea extends LineaMovimientoArticRetornables {
  /** The key marks an order's line, whatever its value. A line added in the app has none. */
  PedidoArticuloRetornable?: { Id: number } | null
  CantidadServida: number
  Servido: { LineaMovimientoArticuloRetornable?: LineaServida | null }[] | null
}

interface Documento {
  Id: number
  Fecha: string
  Matricula?: string | null
  Acreedor?: (Transportista & { Codigo?: string }) | null
  Imagenes?: Imagen[] | null
}

export interface PedidoArticuloRetornable extends Documento {
  /** The key marks an order, whatever its value. */
  CuentaInventarioRetornable: CuentaInventarioRetornable | null
  Lineas: PedidoArticuloRetornableLinea[] | null
}

export interface MovimientoArticRetornables extends Documento {
  CuentaInvenRetornable: CuentaInventarioRetornable | null
  CuentaInventarioRetornableRelacionada?: CuentaInventarioRetornable | null
  FechaSalida: string
  FechaLlegada: string
  NombreConductor: string | null
  /** Formatted text. */
  Observaciones: string | null
  Lineas: LineaMovimientoArticRetornables[] | null
}

export type Retornable = PedidoArticuloRetornable | MovimientoArticRetornables
export type LineaRetornable = PedidoArticuloRetornableLinea | LineaMovimientoArticRetornables
