export type DataSet = 'demo' | 'large'

/** One packing house. Each field is a list of records that `/_control/records` can read and replace. */
export const createDatos = (_set: DataSet) => ({
  sesiones: [] as { token: string; usuario: string }[],
})

export type Datos = ReturnType<typeof createDatos>
