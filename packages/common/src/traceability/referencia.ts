export type { ConId, Entidad as Maestro } from '../entidad'

/** The ERP's "no date": an entry that ends then is still active. */
export const FECHA_VACIA = '1900-01-01T00:00:00'
