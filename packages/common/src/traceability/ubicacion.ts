import type { UnidadContenedora } from './pale'
import type { Entidad } from '../entidad'

export interface Ubicacion extends Entidad {
  Almacen?: { Id: number; AlmacenMovil: boolean } | null
  CodigoBarras?: string | null
}

export interface ResultadoCambioUbicacion {
  UnidadLogistica: ReferenciaPale | null
  UbicacionDestino?: Ubicacion | null
  Resultado: boolean
  Mensaje: string
}

/** A pallet as it was read without the ERP: one of the two. */
export type ReferenciaPale = Partial<Pick<UnidadContenedora, 'NumeroSerie' | 'CodigoBarrasPale'>>

/** A move that waits on the device for a connection. */
export interface MovimientoPendiente {
  ElementoMover: ReferenciaPale
  UbicacionDestino: Ubicacion
  UltimoIntentoSincronizacion?: { MensajeError: string; FechaEstado: string }
}
