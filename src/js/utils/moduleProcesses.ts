/*
 * Looks up the names of modules and processes by id, in flat lists built once on loading. An
 * unknown id gives the empty text.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'

interface Entry {
  Id?: number
  Name: string
  Processes?: Record<string, Entry>
  Submodules?: Record<string, Entry>
}

/**
 * Submodules are taken one level deep, each group after its module.
 */
const modules = Object.values<Entry>(ModuleProcessMappings).flatMap(module => [
  module,
  ...Object.values(module.Submodules ?? {}),
])
const processes = modules.flatMap(({ Processes }) => Object.values(Processes ?? {}))

const nameIn = (entries: Entry[]) => (id: number) => entries.find(({ Id }) => Id === id)?.Name ?? ''

export const getModuleName = nameIn(modules)
export const getProcessName = nameIn(processes)
