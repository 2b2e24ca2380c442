/** A record of which only the id is read or sent. */
export interface ConId {
  Id: number
}

/** What search fields show of a master record. */
export interface Maestro extends ConId {
  Codigo: string
  Nombre: string
}

/** The ERP's "no date": an entry that ends then is still active. */
export const FECHA_VACIA = '1900-01-01T00:00:00'
