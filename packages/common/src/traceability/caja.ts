import type { Articulo } from './articulo'
import type { LineaProduccion } from './linea'
import type { Partida } from './partida'
import type { ConId } from '../entidad'
import type { Sujeto } from '../sujetos'

export type TrabajadorDeCaja = { Id: number; Codigo?: string | null; Sujeto?: Sujeto | null } | null

/** A box with a code of its own. */
export interface ArticuloElaborado {
  /** 0 for a box that was read on the device and not yet sent. */
  Id: number
  CodigoBarras: string
  IdUnicoCodigoBarras: string
  /** The serial number of its pallet; null while it is on none. */
  NumeroSerie?: string | null
  Producto: Articulo | null
  Envase: Articulo | null
  Palet?: Articulo | null
  Fecha?: string
  Trabajadores?: TrabajadorDeCaja[] | null
  DatosPartidaOrigen?: { ArticuloPartida?: { Partida?: Partida | null } | null }[] | null
  LineaProduccion?: LineaProduccion | null
  Cantidad?: number
  UsuarioCreacion?: ConId
  ArticuloRegistro?: RegistroActividad[]
  /** From here on, what is set on the device. */
  checked?: boolean
  /** Read here since the box was last saved: it has the labels read with it, and no others. */
  sinSincronizar?: boolean
  mensajeError?: string
}

/** What waits on the device for its save. */
export interface CajasSinGuardar {
  IdPale: number
  /** The pallet's. */
  NumeroSerie?: string
  Cajas: ArticuloElaborado[]
}

/** What one worker did on a box. */
export interface RegistroActividad {
  Id?: number
  /** The activity label that was read. */
  IdUnicoCodigoBarras: string
  ArticuloElaborado: { Id?: number; CodigoBarras?: string; IdUnicoCodigoBarras?: string }
  ActividadProduccion: { Codigo: string; DescripcionCorta?: string }
  Trabajador: { Codigo: string; Sujeto?: { Nombre: string; PrimerApellido: string } }
  /** Set on the device: why the ERP refused it. */
  mensajeError?: string
}

/** The ERP's verdict on one item of several. */
export interface Veredicto<Item> {
  mensaje?: string
  tag: Item
}

export interface CajasDelPaleEnCurso {
  PuntoPaletizadoRegistro: { Cantidad: number | string }
  ArticuloElaborado: ArticuloElaborado[]
}

export interface RegistrosGuardados {
  OK: Veredicto<RegistroActividad>[]
  ERROR: Veredicto<RegistroActividad>[]
}

export interface CajasNoGuardadas {
  ERROR_AE: Veredicto<ArticuloElaborado>[]
  ERROR_RA: Veredicto<RegistroActividad>[]
}
