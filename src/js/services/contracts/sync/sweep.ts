import type { Respuesta } from '@tillora/common/respuesta'
import { connectionText, refusalOrThrow, wasNotDone } from '@/js/common/erp/failures'
import { t } from '@/js/i18n'
import { Database, ENTITY_TABLES } from '@/js/repositories/contracts/Database'
import { isPending, SyncStatus, type Row } from '@/js/repositories/contracts/rows'
import { isAxiosError } from '@/js/utils/isAxiosError'
import { logError, redact } from '@/js/utils/log'
import { LocalRefusal } from '../entityService'
import { detailOf } from '../operations'
import type { Kind } from './kinds'
import { answerOf, watchRun } from './patience'

export type Waiting = typeof SyncStatus.PendingSave | typeof SyncStatus.PendingDelete

/** How the rows of one table go to the ERP. */
export interface Upload<Stored extends Row, Body, Reply extends Respuesta> {
  kind: Kind<Stored>
  /** Throws a `LocalRefusal` when the row cannot go yet. */
  toBody(row: Stored): Promise<Body> | Body
  save(body: Body): Promise<Reply>
  /** What an accepted save gives the row. Every member must have a value. */
  identityIn(reply: Reply, sent: Stored): Partial<Stored>
  remove(row: Stored): Promise<Respuesta>
  atOnce?: boolean
  /** A removal without an answer leaves the row's message as it was. */
  removesSilently?: boolean
  log: { save: string; remove: string }
}

/** The ERP has answered, and has not done the work. */
class Refused extends LocalRefusal {}

/** The ERP was there, and has failed on the record. It would do so each time. */
const wasFailedOn = (error: unknown) =>
  isAxiosError(error) && !!error.response && error.response.status <= 500 && !wasNotDone(error)

/** The rows whose request is not over: one that was given up may still reach the ERP. */
const underWay = new Set<string>()
let heldBack = new Set<string>()
/** The rows whose reason has been on show since the last run. */
let keptBefore = new Set<string>()

const keyOf = (table: string, id: unknown) => `${table}:${id}`

/** Before the ERP is asked what it holds: what reaches it after that would be sent twice. */
export async function beginRun() {
  heldBack = new Set(underWay)
  const kept = ENTITY_TABLES.map(async table => {
    const ids = await Database.table(table).where('sync_status').equals(SyncStatus.Kept).primaryKeys()
    return ids.map(id => keyOf(table, id))
  })
  keptBefore = new Set((await Promise.all(kept)).flat())
}

async function accepted<Reply extends Respuesta>(key: string, sending: Promise<Reply>) {
  underWay.add(key)
  const isOver = () => underWay.delete(key)
  sending.then(isOver, isOver)
  const reply = await answerOf(() => sending).catch(refusalOrThrow<Reply>)
  if (reply?.Valor === false) throw new Refused(reply.Mensaje || t('common.refusedByServer'))
  if (reply?.Valor !== true) throw new Error('The reply has no Valor')
  return reply
}

const reasonOf = (error: unknown) =>
  error instanceof LocalRefusal ? error.message : (detailOf(error) ?? connectionText(error))

/**
 * Sends the rows of one table that wait to be saved, or to be deleted, and notes each outcome on its row; it fails
 * only when the database does. What the ERP holds, or may hold, waits until `erpWasAsked` for its copy.
 */
export async function sweep<Stored extends Row, Body, Reply extends Respuesta>(
  upload: Upload<Stored, Body, Reply>,
  status: Waiting,
  erpWasAsked: boolean,
) {
  const { kind, log } = upload
  const isWanted = watchRun()
  const isRemoval = status === SyncStatus.PendingDelete
  const withStatus = (each: number) => kind.table.where('sync_status').equals(each)
  const ownKey = (id: number) => keyOf(kind.table.name, id)

  const change = (id: number, modify: (row: Row) => unknown) =>
    kind.table
      .where('id')
      .equals(id)
      .and(isPending)
      .modify((row: Stored) => void modify(row))

  /** Beforehand: the app may not live to see the reply. */
  const noteRequest = ({ id, revision }: Stored, traits: unknown[] = []) =>
    change(id, row => (row.unanswered = { revision, traits: JSON.stringify(traits) }))

  async function saveToERP(sent: Stored) {
    const { id, revision } = sent
    const body = await upload.toBody(sent)
    const figures = kind.figures(sent)
    if (!kind.isInErp(sent) || kind.isFinal?.(sent)) await noteRequest(sent, kind.traits(sent)[0])
    else await change(id, row => row.builtOn?.push(figures))

    const identity = upload.identityIn(await accepted(ownKey(id), upload.save(body)), sent)
    if (!Object.values(identity).every(Boolean)) throw new Error('The reply names no record')
    await change(id, row => {
      Object.assign(row, identity, { sync_error_msg: '' })
      delete row.unanswered
      row.builtOn = [figures]
      if (row.revision === revision) row.sync_status = SyncStatus.Synced
    })
  }

  async function removeFromERP(row: Stored) {
    if (kind.isInErp(row)) {
      await noteRequest(row)
      await accepted(ownKey(row.id), upload.remove(row))
    }
    await kind.table.delete(row.id)
  }

  async function send(id: number) {
    const row = await kind.table.get(id)
    if (row?.sync_status !== status || row.changedInErp || !isWanted()) return
    try {
      if (heldBack.has(ownKey(id))) throw new LocalRefusal(t('common.stillWaiting'))
      if ((row.unanswered || kind.isInErp(row)) && !erpWasAsked)
        throw new LocalRefusal(t('common.checkYourConnection'))
      await (isRemoval ? removeFromERP(row) : saveToERP(row))
    } catch (error) {
      logError(`${isRemoval ? log.remove : log.save} ${id}: ${redact(error)}`)
      const isRefused = error instanceof Refused
      if (isRemoval && upload.removesSilently && !isRefused) return
      await change(id, failed => {
        failed.sync_error_msg = reasonOf(error)
        if (isRefused && isRemoval) failed.sync_status = SyncStatus.Kept
        else if (isRefused) delete failed.unanswered
        if (isRefused || wasFailedOn(error)) failed.refused = row.revision
      })
    }
  }

  // What a download has not brought since may still have changes that were made before its deletion.
  if (isRemoval)
    await withStatus(SyncStatus.Kept)
      .and(row => !row.unanswered && keptBefore.has(ownKey(row.id)))
      .modify((row: Row) => {
        row.sync_status = SyncStatus.Synced
        row.sync_error_msg = ''
      })
  const ids = await withStatus(status).primaryKeys()
  if (upload.atOnce) await Promise.all(ids.map(id => send(id).catch(logError)))
  else for (const id of ids) await send(id)
}
