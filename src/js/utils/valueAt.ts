/** The value at a dotted path, such as "Ubicacion.Id". Undefined where the path breaks off. */
export const valueAt = (record: unknown, path: string) =>
  path.split('.').reduce((value, field) => (value as Record<string, unknown> | null)?.[field], record)
