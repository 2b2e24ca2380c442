/*
 * Builds reactive cells from one stored record and a registry of defaults. Assigning to a cell
 * runs `save`, which writes the values of all cells anew. `assign` groups several assignments into
 * one write, and both `reset` and `migrate` go through it.
 */
import type { Ref } from 'vue'
import { useCustomRef } from './useCustomRef'
import { readRecord, webStorage } from './webStorage'

/**
 * Shared value cells, all stored under one key at every assignment.
 * Names that only storage knows, from another version of the app, are kept.
 */
export function createValueSet<Values extends object>(
  storageKey: string,
  registry: { [Name in keyof Values]: { defaultValue: Values[Name] } },
  kind: string,
) {
  const names = Object.keys(registry) as (keyof Values & string)[]
  const defaultsOf = (some: (keyof Values)[]) =>
    Object.fromEntries(some.map(name => [name, registry[name].defaultValue]))

  const stored = readRecord(storageKey) ?? {}
  // A stored null or false counts as present; only an absent name takes its default.
  const missing = names.filter(name => !Object.hasOwn(stored, name))
  const initial = Object.entries({ ...stored, ...defaultsOf(missing) })
  const cells = Object.fromEntries(initial.map(([name, value]) => [name, useCustomRef(value, save)]))
  // An empty stored record counts as none, so `migrate` can still run.
  let migrated = Object.keys(stored).length > 0
  let assigningMany = false

  function save() {
    if (assigningMany) return
    const values = Object.entries(cells).map(([name, cell]) => [name, cell.value])
    webStorage.setItem(storageKey, JSON.stringify(Object.fromEntries(values)))
  }

  function cellOf<Name extends keyof Values & string>(name: Name) {
    // Names that came only from storage pass too, as they have cells.
    if (!Object.hasOwn(cells, name)) throw new Error(`${kind} '${name}' is not registered`)
    return cells[name] as Ref<Values[Name]>
  }

  /** Many assignments, one write. */
  function assign(values: Record<string, unknown>) {
    assigningMany = true
    try {
      for (const [name, cell] of Object.entries(cells))
        if (Object.hasOwn(values, name)) cell.value = values[name]
    } finally {
      // Cleared even after a throw, or every later `save` would return early.
      assigningMany = false
    }
    save()
  }

  /** Due when the app started without stored values, whatever has been assigned since. */
  function migrate(readOldValues: () => Record<string, unknown>) {
    if (migrated) return
    migrated = true
    const values = readOldValues()
    if (Object.keys(values).length) assign(values)
  }

  // Adds new defaults to an existing record. Without one nothing is written yet, so `migrate`
  // stays due at the next start too.
  if (migrated && missing.length) save()

  return {
    cells: cells as { [Name in keyof Values]: Ref<Values[Name]> },
    names,
    cellOf,
    assign,
    migrate,
    reset: (some = names) => assign(defaultsOf(some)),
  }
}
