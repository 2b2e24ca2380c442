import type { ConId, Entidad } from './entidad'
import type { TipoVentaBloqueo } from './enums'

export type GrupoEmpresarial = Entidad
export type Empresa = Entidad
export type Centro = Entidad
export type Almacen = Entidad

/** An auction sale. */
export interface Venta {
  Id: number
  NumeroVenta: number
  Fecha: string
  Bloqueo: TipoVentaBloqueo
  CentroSubasta: ConId | null
}

export interface EntornoDeTrabajo {
  Usuario: { Id: number; Codigo: string; Sujeto: ConId }
  GrupoEmpresarial: GrupoEmpresarial | null
  Empresa: Empresa
  Centro: Centro
  Almacen: Almacen | null
  /** Local text from the ERP, UTC text once chosen in the app: parse it, never cut it. */
  FechaTrabajo: string
  /** 0 when there is none. */
  IdDivisaFuncional: number
  Venta: Venta | null
  Vendedor: { Id: number; Codigo: string } | null
  CentroSubasta: ConId | null
  Campanya: ConId
}

export interface EntornoTrabajoSetRequest {
  GrupoEmpresarial: ConId
  Empresa: ConId
  Centro: ConId
  /** As the ERP wants it: "Fri Mar 15 2024 00:00:00 GMT+0100 (name of the zone)". */
  FechaTrabajo: string
  Almacen?: ConId
}

export interface Entorno {
  EntornoDeTrabajo: EntornoDeTrabajo
  /** Bounds the groups, companies, centres and warehouses that the user may choose. */
  EntornoAccesible: ConId
  Instalacion: { Codigo: string; Nombre: string }
}

export interface Proceso {
  Id: number
  Nombre: string
  /** The path of the page that it opens. */
  Formulario: string
}

export interface SubModulo {
  Id: number
  Nombre: string
  Procesos: Proceso[]
}

export interface Modulo extends SubModulo {
  SubModulos?: SubModulo[] | null
}

/** Something that the user may do in the work environment. */
export type Operacion = ConId
