import type { Datos } from './data'
import type { FilaMenu } from './menu'
import type { Procedimientos } from './procedure'
import type { Ruta } from './route'

/** What an area adds to the stand-in, beside its record lists. */
export interface Area {
  /** Two digits from 41 on, with which the ids and serial numbers of its seeds begin. */
  block?: number
  /** Adds to the shared lists, once all the lists exist and the house has done its morning's work. */
  seed?: (datos: Datos) => void
  /** Runs before `seed`, and only for the large data set. */
  seedLarge?: (datos: Datos) => void
  routes?: Ruta[]
  procedures?: Procedimientos
  menu?: FilaMenu[]
  /** Server parameters that differ from the app's defaults. The ERP holds most values as text. */
  parameters?: Record<string, unknown>
}

/** The `index.ts` of an area's folder. */
export interface AreaModule {
  area: Area
  records?: () => object
}

/** The entries of all the areas by their keys. A key that is given twice throws. */
function gather<Item>(
  modules: Record<string, AreaModule>,
  kind: string,
  entriesOf: (module: AreaModule, name: string) => [key: string, item: Item][],
) {
  const items = new Map<string, Item>()
  const owners = new Map<string, string>()
  for (const [name, module] of Object.entries(modules))
    for (const [key, item] of entriesOf(module, name)) {
      if (owners.has(key))
        throw new Error(`The ${kind} ${key} is defined twice: by ${owners.get(key)} and by ${name}.`)
      owners.set(key, name)
      items.set(key, item)
    }
  return items
}

export const joinAreas = (modules: Record<string, AreaModule>) => ({
  areas: [...gather(modules, 'block', ({ area }, name) => [[`${area.block ?? name}`, area]]).values()],
  /** By method and path. */
  routes: gather(modules, 'route', ({ area }) =>
    (area.routes ?? []).map(ruta => [`${ruta.method} ${ruta.path}`, ruta]),
  ),
  /** By name in lower case. */
  procedures: gather(modules, 'procedure', ({ area }) =>
    Object.entries(area.procedures ?? {}).map(([name, run]) => [name.toLowerCase(), run]),
  ),
  menu: gather(modules, 'process', ({ area }) => (area.menu ?? []).map(fila => [`${fila.Id}`, fila])),
  parameters: gather(modules, 'parameter', ({ area }) => Object.entries(area.parameters ?? {})),
  createRecords: () =>
    Object.fromEntries(gather(modules, 'record list', ({ records }) => Object.entries(records?.() ?? {}))),
})
