import type { ConId, Entidad } from '@tillora/common/entidad'
import type { ActividadProduccion, MarcajeCerco } from '@tillora/common/production/presencia'
import type { Verdict, RespuestaValidacion } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import type { ErpCall, ErpSteps } from '@/composables/useErpCall'
import { changeSince } from '@/js/common/erp/onNow'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callMakeNewRecordsWorkers } from '@/js/services/presence/clockings'
import { joinNames } from '@/js/utils/joinNames'
import { callFollowed } from './nextMarcaje'
import { areRecorded, sentMarcajeOf, type SentMarcaje } from './sentMarcajes'
import { asignacionOn, type Situacion } from './situacion'
import { asignacionesOf, rowsOf, whoNeedsIt } from './whoNeedsIt'
import { briefNamesOf, briefNamesSince, nameOf } from './workerNames'

const LEFT_OUT_MS = 8000

/** One more clocking on the same activity would end it, and so is the same entry. Only a line's screen names no line. */
export const entryOf = (trabajador: ConId, actividad?: ConId | null, linea?: ConId | null) =>
  [trabajador.Id, actividad?.Id, linea?.Id].join('/')

/** By worker. One may stand twice, and in another order than the ERP's on a screen that sorts. */
const doingOf = (rows: Situacion[], workers: Trabajador[]) =>
  Object.fromEntries(
    workers.map(worker => {
      const doing = rowsOf(rows, worker).map(row =>
        joinNames(row.ActividadProduccion?.Nombre, row.LineaProduccion?.Nombre),
      )
      return [`${worker.Codigo} ${nameOf(worker)}`, [...new Set(doing)].sort().join(', ') || null]
    }),
  )

const followedNames = (followed: Map<Trabajador, MarcajeCerco>) =>
  briefNamesSince([...followed.keys()], worker => ({ FechaInicio: followed.get(worker)?.FechaHora }))

const tellLeftOut = (key: string, names: string) =>
  names && BkNotification.Toast(t(key, { names }), LEFT_OUT_MS)

interface Clocking {
  /** What it is for, unless its activity says it. */
  title?: string
  workers: Trabajador[]
  /** What they begin. Without an activity they end theirs. */
  actividad?: ActividadProduccion
  linea?: Entidad | null
  instant: Date
  /** What they are on, as the screen shows it. */
  seen?: Situacion[]
  /** It is for them whatever they have begun since, as long as they are still there. */
  mayHaveMoved?: boolean
  /** What they are on by now. */
  read: () => Promise<Situacion[]>
  /** The screen has no other way to end an activity, and so asks about those who are on it. */
  mayEnd?: boolean
  /** The screen has asked already whether theirs ends. */
  isEndAsked?: boolean
  /**
   * For one worker whose next clocking is on the same activity, and so would be turned round: whether this one may be
   * entered, undefined when it was cancelled. Where nobody is asked, such workers are left out.
   */
  mayPrecede?: (steps: ErpSteps, next: MarcajeCerco) => Promise<boolean | undefined>
  /** Why nothing may be sent, by what those who need it are on now. */
  objection?: (now: Situacion[]) => string | false
  marcajesOf: (workers: Trabajador[], now: Situacion[]) => MarcajeCerco[]
  preloader: string
  tellFailure?: (error: unknown) => unknown
  /** In place of the screen's, when there is no reply. */
  reload?: () => unknown
  /** Takes these entries off the screen. `isAnswered`: the ERP has accepted them, and does not only show them. */
  onDone: (entries: string[], isAnswered: boolean) => unknown
  /** `sentFor`: nobody else was to get one. */
  onRefused: (refusal: Verdict<RespuestaValidacion<MarcajeCerco[]>>, sentFor: Trabajador[]) => unknown
  /** What belongs to it once the ERP has answered, or has not. */
  andThen?: (steps: ErpSteps, isDone: boolean, sentFor: Trabajador[]) => unknown
}

/**
 * From whichever screen, clockings are the same work, and each worker is its place. The ERP is asked first what they
 * are on: nobody is clocked out by an activity that they have begun elsewhere, or by a clocking whose reply was lost.
 */
export function recordMarcajes(erp: ErpCall, clocking: Clocking) {
  const { title, workers, actividad, linea, seen, marcajesOf } = clocking
  const { preloader, tellFailure, reload } = clocking
  const what = joinNames(title, briefNamesOf(workers), actividad?.Nombre, linea?.Nombre)
  const entries = workers.map(worker => entryOf(worker, actividad, linea))
  const tappedAt = new Date()
  const who = (now: Situacion[], among = workers) => whoNeedsIt(now, among, clocking)
  const namesOnIt = (now: Situacion[], onIt: Trabajador[]) =>
    briefNamesSince(onIt, worker => asignacionOn(asignacionesOf(now, worker), clocking))

  function objection(now: Situacion[]) {
    const { needed } = who(now)
    const isEndMeant = clocking.mayEnd && !(seen && who(seen).needed.length)
    if (!needed.length) return !isEndMeant && t('presence.record.alreadyOnIt')
    const isJudged = isEndMeant || !clocking.mayHaveMoved
    const judged = needed.filter(worker => isJudged || !rowsOf(now, worker).length)
    return (
      (seen && changeSince({ shown: seen, judgedBy: rows => doingOf(rows, judged) }, now)) ||
      clocking.objection?.(needed.flatMap(worker => rowsOf(now, worker)))
    )
  }

  /** All are on the activity already. Gives those who are still on it when the question is answered. */
  async function askToEnd(steps: ErpSteps<true>, now: Situacion[], onIt: Trabajador[]) {
    if (clocking.isEndAsked) return onIt
    const text = t('presence.record.endQuestion', { names: namesOnIt(now, onIt) })
    if (!(await steps.ask(() => confirm({ text })))) return
    // Who has clocked out at a terminal meanwhile would be clocked in again.
    const atAnswer = await steps.onNow({
      read: () => steps.read(clocking.read, { preloader }),
      objection: rows =>
        !who(rows, onIt).onIt.length && t('presence.record.goneSince', { names: briefNamesOf(workers) }),
    })
    return atAnswer && who(atAnswer, onIt).onIt
  }

  /** Who has a later clocking on the same activity, which this one would turn round. */
  function readFollowed(steps: ErpSteps<true>, now: Situacion[], chosen: Trabajador[]) {
    // Nobody has clocked after the present time, or after what they are on now.
    const isLast = (rows: Situacion[]) => rows.length > 0 && !rows.some(row => row.atThatTime)
    const mayBeFollowed = chosen.filter(worker => !isLast(rowsOf(now, worker)))
    return steps.onNow({
      read: () => steps.read(() => callFollowed(mayBeFollowed, clocking), { preloader }),
      objection: followed =>
        !clocking.mayPrecede &&
        followed.size === chosen.length &&
        t('presence.record.followed', { names: followedNames(followed) }),
    })
  }

  async function work(steps: ErpSteps<true>, sent: { marcajes: SentMarcaje[] }) {
    const now = await steps.onNow({ read: () => steps.read(clocking.read, { preloader }), objection })
    if (!now) return
    const { needed, onIt } = who(now)
    const isEnd = !needed.length
    const chosen = isEnd ? await askToEnd(steps, now, onIt) : needed
    if (!chosen?.length) return

    const followed = await readFollowed(steps, now, chosen)
    if (!followed) return
    const [next] = followed.values()
    if (next && clocking.mayPrecede) {
      const mayPrecede = await clocking.mayPrecede(steps, next)
      if (!mayPrecede) return mayPrecede
      followed.clear()
    }

    const sentFor = chosen.filter(worker => !followed.has(worker))
    const marcajes = marcajesOf(sentFor, now)
    sent.marcajes = marcajes.map(sentMarcajeOf) // For when the reply is lost.
    const reply = await steps.writeReply(() => callMakeNewRecordsWorkers(marcajes), {
      preloader,
      tellFailure,
    })
    if (reply && !reply.Valor) await clocking.onRefused(reply, sentFor)
    if (reply?.Valor) {
      const wereOnIt = isEnd ? [] : onIt
      const gone = workers.filter(worker => !chosen.includes(worker) && !wereOnIt.includes(worker))
      tellLeftOut('presence.record.goneSince', briefNamesOf(gone))
      // Whoever has forgotten to end yesterday's would work without a clocking.
      tellLeftOut('presence.record.wereOnIt', namesOnIt(now, wereOnIt))
      tellLeftOut('presence.record.followed', followedNames(followed))
    }
    await clocking.andThen?.(steps, !!reply?.Valor, sentFor)
    return reply?.Valor && ('Tag' in reply ? 'answered' : 'found') // After a lost reply there is none.
  }

  return erp.operation(work, {
    subject: workers.map(({ Id }) => `trabajador:${Id}` as const),
    reload,
    counts: {
      as: 'marcaje',
      what,
      sent: { what, entries, marcajes: marcajesOf(workers, seen ?? []).map(sentMarcajeOf) },
      entries,
      onDone({ what, entries }, how?: unknown) {
        if (!how) BkNotification.Toast(t('presence.record.alreadyRecorded', { what }), LEFT_OUT_MS)
        return clocking.onDone(entries, how === 'answered')
      },
      look({ marcajes }) {
        if (!erp.busy.value) erp.reload() // Nobody waits for it here any more.
        return erp.read(() => areRecorded(marcajes, tappedAt), { background: true })
      },
    },
  })
}
