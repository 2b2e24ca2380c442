import type { DataSet } from '..'
import { crearArticulos } from './articulos'
import { crearConfecciones } from './confecciones'
import { crearLineas } from './lineas'
import { UBICACIONES } from './ubicaciones'

const crearRegistros = () => ({
  ...crearArticulos(),
  ...crearLineas(),
  ...crearConfecciones(),
  ubicaciones: Object.values(UBICACIONES),
})

export type Casa = ReturnType<typeof crearRegistros>

export const crearCasa = (_set: DataSet): Casa => structuredClone(crearRegistros())
