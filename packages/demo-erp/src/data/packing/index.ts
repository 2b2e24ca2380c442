/*
 * Builds the records with which one packing house starts. `crearRegistros` merges the lists of the
 * seed functions with empty lists for what is made later, and the `Casa` type is inferred from it.
 * `crearCasa` copies that, enlarges it for the large set, then sows the entries and the day's work
 * into the copy.
 */
import type { DataSet } from '..'
import type { ActividadCaja, Etiqueta, Pale, Registro, Volcado } from '../../packing/tipos'
import { crearArticulos } from './articulos'
import { crearCajas } from './cajas'
import { crearConfecciones } from './confecciones'
import { sembrarJornada } from './jornada'
import { ampliar } from './large'
import { crearLineas } from './lineas'
import { crearPartidas, sembrarEntradas } from './partidas'
import { crearPedidos } from './pedidos'
import { UBICACIONES } from './ubicaciones'

const crearRegistros = () => ({
  ...crearArticulos(),
  ...crearLineas(),
  ...crearConfecciones(),
  ...crearPedidos(),
  ...crearPartidas(),
  ...crearCajas(),
  ubicaciones: Object.values(UBICACIONES),
  volcados: [] as Volcado[],
  /** In the order in which they were made. */
  pales: [] as Pale[],
  registros: [] as Registro[],
  actividadesCaja: [] as ActividadCaja[],
  etiquetas: [] as Etiqueta[],
  contadores: { id: 60_000, numeroSerie: 38_400 },
})

export type Casa = ReturnType<typeof crearRegistros>

export function crearCasa(set: DataSet): Casa {
  // The steps below hand nothing back that is used here: they work by changing `casa`. Without
  // this copy they could write into constants such as the rows of `UBICACIONES`.
  const casa = structuredClone(crearRegistros())
  if (set === 'large') ampliar(casa)
  sembrarEntradas(casa)
  sembrarJornada(casa)
  // The seeds are shared constants: no test may reach the next one through them.
  return structuredClone(casa)
}
