import { Database } from '@/js/repositories/contracts/Database'
import { isPending, type New, type Row } from '@/js/repositories/contracts/rows'
import type { Kind } from './kinds'

const BATCH = 1000

/** Members that the ERP does not send stay, and the local key is never the ERP's to give. */
const sentMembers = <Record extends object>(record: Record) =>
  Object.fromEntries(
    Object.entries(record).filter(([name, value]) => value !== undefined && name !== 'id'),
  ) as Record

function byKey<Stored extends Row, Item extends New<Stored>>(kind: Kind<Stored>, items: Item[]) {
  const groups = new Map<unknown, Item[]>()
  for (const item of items)
    for (const key of kind.keys(item)) if (key) groups.set(key, [...(groups.get(key) ?? []), item])
  return (key: unknown) => groups.get(key) ?? []
}

/** The rows to write so that the table holds the ERP's `records`, and loses nothing that waits for upload. */
function mergeArrivals<Stored extends Row>(kind: Kind<Stored>, held: Stored[], records: New<Stored>[]) {
  const heldUnder = byKey(kind, held)
  const arrivedUnder = byKey(kind, records)
  const unanswered = held.filter(row => row.unanswered && !kind.isInErp(row))
  const written = new Map<unknown, New<Stored>>()

  function knownRow(record: New<Stored>) {
    for (const key of kind.keys(record)) {
      const rows = heldUnder(key).filter(row => !written.has(row.id))
      const row = kind.choose ? kind.choose(rows, record, arrivedUnder(key)) : rows[0]
      if (row) return row
    }
  }

  function unansweredRow(record: New<Stored>) {
    if (!unanswered.length) return
    const traits = kind.traits(record).map(each => JSON.stringify(each))
    return unanswered.find(row => !written.has(row.id) && traits.includes(row.unanswered!.traits))
  }

  function merged({ unanswered: lastSave, ...row }: Stored, record: New<Stored>) {
    if (lastSave && lastSave.revision === row.revision) return { ...row, ...record, sync_error_msg: '' }
    if (!isPending(row)) return { ...row, ...record }
    const missing = kind.identity.filter(name => !(row as Stored)[name])
    return { ...row, ...Object.fromEntries(missing.map(name => [name, record[name]])) }
  }

  for (const record of records) {
    const [key] = kind.keys(record)
    // Of a record that comes twice the last holds, unless the kind has several rows for a key.
    if (!key || (!kind.choose && arrivedUnder(key).at(-1) !== record)) continue
    const row = knownRow(record) ?? unansweredRow(record)
    if (row) written.set(row.id, merged(row, sentMembers(record)) as New<Stored>)
    else written.set(record, sentMembers(record))
  }
  return [...written.values()]
}

/** In one transaction: a change by the user falls before or after it, never between its read and its write. */
export const storeArrivals = <Stored extends Row>(
  kind: Kind<Stored>,
  records: New<Stored>[],
  readHeld: () => Promise<Stored[]>,
  onStored?: (count: number) => void,
) =>
  Database.transaction('rw', kind.table.name, async () => {
    if (!records.length) return
    const rows = mergeArrivals(kind, await readHeld(), records)
    for (let start = 0; start < rows.length; start += BATCH) {
      await kind.table.bulkPut(rows.slice(start, start + BATCH))
      onStored?.(Math.min(start + BATCH, rows.length))
    }
  })
