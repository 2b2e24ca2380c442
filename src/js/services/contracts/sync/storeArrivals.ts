import { t } from '@/js/i18n'
import { Database } from '@/js/repositories/contracts/Database'
import {
  isDeletionOpen,
  isLive,
  isPending,
  isPerhapsInErp,
  SyncStatus,
  type New,
  type Row,
} from '@/js/repositories/contracts/rows'
import { areAlike, comparedWith, contradicted } from './copies'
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
  /** Only these may be what a lost reply was about. */
  const unheld = records.filter(record => !kind.keys(record).some(key => heldUnder(key).length))
  const written = new Map<unknown, New<Stored>>()

  function knownRow(record: New<Stored>) {
    for (const key of kind.keys(record)) {
      const rows = heldUnder(key).filter(row => !written.has(row.id))
      const row = kind.choose ? kind.choose(rows, record, arrivedUnder(key)) : rows[0]
      if (row) return row
    }
  }

  function wasSentAs(row: Stored, record: New<Stored>) {
    const sent = JSON.parse(row.unanswered!.traits)
    return kind.traits(record).some(traits => areAlike(sent, traits))
  }

  const unansweredRow = (record: New<Stored>) =>
    unanswered.find(row => !written.has(row.id) && wasSentAs(row, record))

  function likeRow(record: New<Stored>) {
    for (const isLike of kind.likeness ?? []) {
      const isPerhaps = (row: Stored) => isLive(row) && !written.has(row.id) && isLike(row, record)
      const row = unanswered.find(row => isPerhaps(row) && !unheld.some(other => wasSentAs(row, other)))
      if (row) return row
    }
  }

  function merged(held: Stored, record: New<Stored>) {
    const { unanswered: lastSave, changedInErp: _, ...row } = held
    if (!isPending(row)) return { ...row, ...record, sync_status: row.sync_status }
    const isFinal = kind.isFinal?.(record)
    if (isLive(row) && (isFinal || !kind.isInErp(row as Stored))) {
      const wasSaved = lastSave && lastSave.revision === row.revision
      if (wasSaved) return { ...row, ...record, sync_error_msg: '' }
      // The ERP would refuse what waits here for ever.
      const notice = { sync_status: SyncStatus.Kept, sync_error_msg: t('contracts.contract.isFirmInErp') }
      if (isFinal) return { ...row, ...record, ...notice }
    }
    const missing = kind.identity.filter(name => !(row as Stored)[name])
    const identity = Object.fromEntries(missing.map(name => [name, record[name]]))
    return { ...row, ...identity, ...(comparedWith(kind, held, record) as Partial<New<Stored>>) }
  }

  for (const record of records) {
    const [key] = kind.keys(record)
    // Of a record that comes twice the last holds, unless the kind has several rows for a key.
    if (!key || (!kind.choose && arrivedUnder(key).at(-1) !== record)) continue
    const sent = sentMembers(record)
    const row = knownRow(record) ?? unansweredRow(record)
    const like = row ? undefined : likeRow(record)
    if (row) written.set(row.id, merged(row, sent) as New<Stored>)
    else if (like) written.set(like.id, { ...like, ...contradicted(kind, like, sent) })
    else written.set(record, sent)
  }
  return [...written.values()]
}

/** Of open deletions, those that are done. Needs all `records` that the ERP has. */
export function forgetDeleted<Stored extends Row>(kind: Kind<Stored>, records: New<Stored>[]) {
  const keys = new Set(records.map(record => kind.keys(record)[0]))
  return kind.table
    .where('sync_status')
    .notEqual(SyncStatus.Synced)
    .and(row => isDeletionOpen(row) && kind.isInErp(row) && !keys.has(kind.keys(row)[0]))
    .delete()
}

/** The records of rows that are held, in parts, and all others together: which of these is a new row's goes by all. */
async function partsOf<Stored extends Row>({ atOnce, table, keys }: Kind<Stored>, records: New<Stored>[]) {
  if (!atOnce) return { parts: [], others: records }
  const held = new Set<unknown>(await table.orderBy('id_external').keys())
  const isHeld = (record: New<Stored>) => held.has(keys(record)[0])
  const known = records.filter(isHeld)
  const parts = []
  for (let start = 0; start < known.length; start += atOnce) parts.push(known.slice(start, start + atOnce))
  return { parts, others: records.filter(record => !isHeld(record)) }
}

export async function storeArrivals<Stored extends Row>(
  kind: Kind<Stored>,
  records: New<Stored>[],
  readHeld: (records: New<Stored>[]) => Promise<Stored[]>,
  onStored?: (count: number) => void,
) {
  let stored = 0

  /** In one transaction: a change by the user falls before or after it, never between its read and its write. */
  const store = (part: New<Stored>[], prepare?: () => Promise<unknown>) =>
    Database.transaction('rw', kind.table.name, async () => {
      await prepare?.()
      if (!part.length) return
      const rows = mergeArrivals(kind, await readHeld(part), part)
      for (let start = 0; start < rows.length; start += BATCH) {
        const batch = rows.slice(start, start + BATCH)
        await kind.table.bulkPut(batch)
        onStored?.((stored += batch.length))
      }
    })

  /** Whether the ERP has a record like a new row is asked by what it has now. */
  const forgetLikeness = () =>
    kind.table
      .where('sync_status')
      .above(SyncStatus.Synced)
      .and(isPerhapsInErp)
      .modify((row: Row) => {
        row.sync_error_msg = ''
        delete row.changedInErp
      })

  const { parts, others } = await partsOf(kind, records)
  for (const part of parts) await store(part)
  await store(others, forgetLikeness)
}
