import { joinAreas, type Area } from './area'
import * as areas from './areas'
import type { FilaProceso } from './menu'
import * as packing from './packing'

export type DataSet = 'demo' | 'large'

const modules = { packing, ...areas }

type RecordsOf<Module> = Module extends { records: () => infer Records } ? (records: Records) => void : never
type AllOf<Takers> = [Takers] extends [(records: infer Records) => void] ? Records : never

/** One packing house. Each field is a list of records that `/_control/records` can read and replace. */
export type Datos = AllOf<RecordsOf<typeof packing | (typeof areas)[keyof typeof areas]>>

export const joined = joinAreas(modules)

export const createProcesos = (): FilaProceso[] => [...joined.menu.values()].sort((a, b) => a.lugar - b.lugar)

/** An area numbers its seeds within its block, so that they shift nobody else's. */
function sow(datos: Datos, { block, seed, seedLarge }: Area, set: DataSet) {
  const { contadores } = datos
  if (block)
    datos.contadores = { id: block * 1_000_000, numeroSerie: block * 100_000, numeroPedido: block * 10_000 }
  if (set === 'large') seedLarge?.(datos)
  if (block) datos.contadores = { id: block * 100_000, numeroSerie: block * 1000, numeroPedido: block * 100 }
  seed?.(datos)
  datos.contadores = contadores
}

export function createDatos(set: DataSet): Datos {
  const datos = structuredClone(joined.createRecords()) as Datos
  datos.procesos = createProcesos()
  datos.parametros = [...joined.parameters].map(([Codigo, Valor]) => ({ Codigo, Valor }))
  for (const area of joined.areas) sow(datos, area, set)
  // The seeds are shared constants: no test may reach the next one through them.
  return structuredClone(datos)
}
