import type { ConId } from '../entidad'
import type { TipoEntidadPrioridadProduccion } from '../enumsProduccion'

export interface PrioridadProduccionPorTipoEntidad {
  Id: number
  TipoEntidad: TipoEntidadPrioridadProduccion
  /** A customer, a country or a customer type. */
  Entidad: ConId
  Prioridad: number
}
