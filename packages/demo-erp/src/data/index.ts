import { crearCasa } from './packing'

export type DataSet = 'demo' | 'large'

/** One packing house. Each field is a list of records that `/_control/records` can read and replace. */
export const createDatos = (set: DataSet) => ({
  sesiones: [] as { token: string; usuario: string }[],
  ...crearCasa(set),
})

export type Datos = ReturnType<typeof createDatos>
