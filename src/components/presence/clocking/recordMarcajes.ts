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
import { callFollowed } from './nextMarcaje'
import { areRecorded, sentMarcajeOf } from './sentMarcajes'
import { isOn, type Situacion } from './situacion'
import { briefNamesOf, briefNamesSince, nameOf } from './workerNames'

const LEFT_OUT_MS = 8000

/** One more clocking on the same activity would end it: so it is the same entry, wherever it was entered. */
export const entryOf = (trabajador: ConId, actividad?: ConId | null, linea?: ConId | null) =>
  [trabajador.Id, actividad?.Id, linea?.Id].join('/')

/** A worker may stand twice, and in another order than the ERP's on a screen that sorts. */
function doingOf(rows: Situacion[], worker: ConId) {
  const doing = rows.flatMap(({ Trabajador, ActividadProduccion, LineaProduccion }) =>
    Trabajador.Id === worker.Id ? [[ActividadProduccion?.Nombre, LineaProduccion?.Nombre]] : [],
  )
  return [...new Set(doing.map(names => names.filter(Boolean).join(' · ')))].sort().join(', ')
}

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
  /** What they are on by now. */
  read: () => Promise<Situacion[]>
  /** The screen has no other way to end an activity, and so asks about those who are on it. */
  mayEnd?: boolean
  /** It has asked already. */
  isEndAsked?: boolean
  /**
   * For one worker whose next clocking is on the same activity, and so would be turned round: whether this one may be
   * entered, undefined when it was cancelled. Where nobody is asked, such workers are left out.
   */
  mayPrecede?: (steps: ErpSteps, next: MarcajeCerco) => Promise<boolean | undefined>
  marcajesOf: (workers: Trabajador[]) => MarcajeCerco[]
  preloader: string
  tellFailure?: (error: unknown) => unknown
  /** In place of the screen's, when there is no reply. */
  reload?: () => unknown
  /** Takes these entries off the screen. */
  onDone: (entries: string[]) => unknown
  onRefused: (refusal: Verdict<RespuestaValidacion<MarcajeCerco[]>>) => unknown
  /** What belongs to it once the ERP has answered, or has not. */
  andThen?: (steps: ErpSteps, isDone: boolean) => unknown
}

/**
 * From whichever screen, clockings are the same work, and each worker is its place. The ERP is asked first what they
 * are on: nobody is clocked out by an activity that they have begun elsewhere, or by a clocking whose reply was lost.
 */
export function recordMarcajes(erp: ErpCall, clocking: Clocking) {
  const { title, workers, actividad, linea, seen, mayEnd, marcajesOf } = clocking
  const { preloader, tellFailure, reload } = clocking
  const subject = workers.map(({ Id }) => `trabajador:${Id}` as const)
  const what = [title, briefNamesOf(workers), actividad?.Nombre, linea?.Nombre].filter(Boolean).join(' · ')
  const entries = workers.map(worker => entryOf(worker, actividad, linea))
  const options = { preloader, tellFailure }

  const rowsOf = (rows: Situacion[], { Id }: Trabajador) =>
    rows.filter(({ Trabajador }) => Trabajador.Id === Id)

  /** At the time that it is for. */
  const asignacionesOf = (rows: Situacion[], worker: Trabajador) =>
    rowsOf(rows, worker).flatMap(row => row.atThatTime ?? [row])

  /** Somebody has always just clocked out at a terminal. The others do not wait for that, unless all have gone. */
  function stillIn(rows: Situacion[]) {
    const here = workers.filter(worker => rowsOf(rows, worker).length)
    return here.length ? here : workers
  }

  /** Who still needs it. */
  const othersThan = (rows: Situacion[]) =>
    stillIn(rows).filter(
      worker =>
        !actividad || !asignacionesOf(rows, worker).some(asignacion => isOn(asignacion, actividad, linea)),
    )

  function objection(now: Situacion[]) {
    const others = othersThan(now)
    const wereOnIt = !(seen && othersThan(seen).length)
    if (!others.length) return !(mayEnd && wereOnIt) && t('presence.record.alreadyOnIt')
    // When a shift begins, somebody has always just come in through the gate.
    const hasComeIn = (worker: Trabajador) =>
      !rowsOf(seen ?? [], worker).some(row => row.FechaInicio) &&
      rowsOf(now, worker).every(row => row.ActividadProduccion?.Codigo === 'PRE')
    const judged = others.filter(worker => !hasComeIn(worker))
    const judgedBy = (rows: Situacion[]) =>
      Object.fromEntries(
        judged.map(worker => [`${worker.Codigo} ${nameOf(worker)}`, doingOf(rows, worker) || null]),
      )
    return seen && changeSince({ shown: seen, judgedBy }, now)
  }

  /** All are on the activity already. Gives those who are still on it when the question is answered. */
  async function askToEnd(steps: ErpSteps<true>, now: Situacion[]) {
    const names = briefNamesSince(stillIn(now), worker => rowsOf(now, worker)[0])
    if (!(await steps.ask(() => confirm({ text: t('presence.record.endQuestion', { names }) })))) return
    const onIt = (rows: Situacion[]) =>
      stillIn(now).filter(worker =>
        asignacionesOf(rows, worker).some(asignacion => !!actividad && isOn(asignacion, actividad, linea)),
      )
    // Who has clocked out at a terminal meanwhile would be clocked in again.
    const atAnswer = await steps.onNow({
      read: () => steps.read(clocking.read, options),
      objection: rows =>
        !onIt(rows).length && t('presence.record.goneSince', { names: briefNamesOf(workers) }),
    })
    return atAnswer && onIt(atAnswer)
  }

  async function work(steps: ErpSteps<true>) {
    const now = await steps.onNow({ read: () => steps.read(clocking.read, options), objection })
    if (!now) return
    const others = othersThan(now)
    const ending = !others.length && (clocking.isEndAsked ? stillIn(now) : await askToEnd(steps, now))
    const needed = ending || others
    if (!needed.length) return

    // Nobody has clocked after the present time, or after what they are on now.
    const mayBeFollowed = needed.filter(worker => rowsOf(now, worker).some(row => row.atThatTime))
    const followed = await steps.onNow({
      read: () => steps.read(() => callFollowed(mayBeFollowed, clocking), options),
      objection: found =>
        !clocking.mayPrecede &&
        found.size === needed.length &&
        t('presence.record.followed', { names: followedNames(found) }),
    })
    if (!followed) return
    const [next] = followed.values()
    const mayPrecede = next && clocking.mayPrecede?.(steps, next)
    if (mayPrecede && !(await mayPrecede)) return mayPrecede
    const clocked = mayPrecede ? needed : needed.filter(worker => !followed.has(worker))

    const marcajes = marcajesOf(clocked)
    const reply = await steps.writeReply(() => callMakeNewRecordsWorkers(marcajes), options)
    if (reply && !reply.Valor) await clocking.onRefused(reply)
    if (reply?.Valor) {
      const here = ending || stillIn(now)
      const onIt = here.filter(worker => !needed.includes(worker))
      tellLeftOut('presence.record.goneSince', briefNamesOf(workers.filter(worker => !here.includes(worker))))
      // Whoever has forgotten to end yesterday's would work without a clocking.
      tellLeftOut(
        'presence.record.wereOnIt',
        briefNamesSince(onIt, worker => asignacionesOf(now, worker)[0]),
      )
      if (!mayPrecede) tellLeftOut('presence.record.followed', followedNames(followed))
    }
    await clocking.andThen?.(steps, !!reply?.Valor)
    return reply?.Valor
  }

  const others = othersThan(seen ?? [])
  const marcajes = marcajesOf(others.length ? others : workers)
  return erp.operation(work, {
    subject,
    reload,
    counts: {
      as: 'marcaje',
      what,
      sent: { what, entries, marcajes: marcajes.map(sentMarcajeOf) },
      entries,
      onDone({ what, entries }, isSaved?: unknown) {
        if (!isSaved) BkNotification.Toast(t('presence.record.alreadyRecorded', { what }), LEFT_OUT_MS)
        return clocking.onDone(entries)
      },
      look({ marcajes }) {
        if (!erp.busy.value) erp.reload() // Nobody waits for it here any more.
        return erp.read(() => areRecorded(marcajes), { background: true })
      },
    },
  })
}
