import type { Entidad } from './entidad'
import type { TipoBloqueo } from './enums'

/** A person or a firm. */
export interface Sujeto {
  Id: number
  Nombre?: string
  NombreSujeto?: string
  NombreCompleto?: string
  /** `Archivo` serves as an image source as it is. */
  ImagenPerfil?: { Archivo: string } | null
}

export interface Bloqueo {
  TipoBloqueo: TipoBloqueo
  Motivo: string
}

export interface Cliente extends Entidad {
  Sujeto?: Sujeto
  /** 0: it has no currency of its own. */
  Id_Divisa?: number
  Bloqueos?: Bloqueo[] | null
}

export interface Direccion {
  Id: number
  Nombre: string
  Direccion: string
  /** "Envio" for a shipping address. */
  UsoDireccion?: string
  UsoDefecto?: boolean
}

export type TipoCliente = Entidad

export interface Pais {
  Id: number
  Codigo: string
  NombreComun: string
}

export interface GrupoTrabajadores {
  Id: number
  Codigo: string
  Descripcion: string
}

export interface TurnoHorario {
  Id: number
  Descripcion: string
}

export interface Trabajador {
  Id: number
  Codigo: string
  Sujeto: Sujeto
  GruposTrabajadores?: GrupoTrabajadores[]
}

/** A worker's assignment to a production line. */
export interface TrabajadorElementoProduccion {
  Id: number
  Trabajador: Trabajador
  ActividadProduccion: Entidad
  /** Missing where all of a list are on the line that was asked for. */
  LineaProduccion?: Entidad
  FechaInicio: string
  TurnoHorario: TurnoHorario | null
  FueraDeLinea: boolean
}
