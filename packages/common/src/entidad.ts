export interface ConId {
  Id: number
}

/** What most of the ERP's master records have. */
export interface Entidad extends ConId {
  Codigo: string
  Nombre: string
}

type Maybe = { Id?: unknown } | null | undefined

/** A record that has been through storage or a reload is a copy, so only its `Id` tells. False when either is missing. */
export const sameRecord = (a: Maybe, b: Maybe) => a?.Id != null && a.Id === b?.Id

const idOrValue = (_: string, value: unknown) => (value as Maybe)?.Id || value

/** Whether both would send the same. The records in them count by their `Id`: what was stored is a copy. */
export const sameContent = (a: unknown, b: unknown) =>
  JSON.stringify(a, idOrValue) === JSON.stringify(b, idOrValue)

/** Finds a record again in a list that was loaded anew. */
export const findRecord = <T extends Maybe>(list: readonly T[] | null | undefined, record: Maybe) =>
  list?.find(other => sameRecord(other, record)) ?? null

/** The ERP's "no date": an entry that ends then is still active. */
export const FECHA_VACIA = '1900-01-01T00:00:00'
