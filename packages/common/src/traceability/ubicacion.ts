import type { UnidadContenedora } from './pale'
import type { Entidad } from '../entidad'

export interface Ubicacion extends Entidad {
  Almacen?: { Id: number; AlmacenMovil: boolean } | null
}

export interface ResultadoCambioUbicacion {
  UnidadLogistica: Pick<UnidadContenedora, 'NumeroSerie' | 'CodigoBarrasPale'>
  Resultado: boolean
  Mensaje: string
}

/** A move that waits on the device for a connection. */
export interface MovimientoPendiente {
  ElementoMover: Partial<UnidadContenedora>
  UbicacionDestino: Ubicacion
  UltimoIntentoSincronizacion?: { MensajeError: string; FechaEstado: string }
}
