import type { ConId, Entidad } from '@tillora/common/entidad'
import type { ActividadProduccion, Asignacion, MarcajeCerco } from '@tillora/common/production/presencia'
import type { Verdict, RespuestaValidacion } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import { askIfDone, openWrites, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { changeSince } from '@/js/common/erp/onNow'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callMakeNewRecordsWorkers } from '@/js/services/presence/clockings'
import { isOn, startTextOf, type Situacion } from './situacion'

/** One more clocking on the same activity would end it: so it is the same entry, wherever it was entered. */
export const entryOf = (trabajador: ConId, actividad?: ConId | null, linea?: ConId | null) =>
  [trabajador.Id, actividad?.Id, linea?.Id].join('/')

export const nameOf = ({ Sujeto }: Trabajador) => Sujeto.NombreSujeto ?? Sujeto.Nombre ?? ''

export const namesOf = <T extends Trabajador>(workers: T[], textOf: (worker: T) => string = nameOf) =>
  workers.map(textOf).join(', ')

const NAMES = 3
const LEFT_OUT_MS = 8000

export function briefNamesOf<T extends Trabajador>(workers: T[], textOf: (worker: T) => string = nameOf) {
  const more = workers.length - NAMES
  return namesOf(workers.slice(0, NAMES), textOf) + (more > 0 ? ` +${more}` : '')
}

/** With since when they are on it. Whoever has forgotten to end yesterday's comes first. */
export function briefNamesSince<T extends Trabajador>(
  workers: T[],
  asignacionOf: (worker: T) => Asignacion | undefined,
) {
  const startOf = (worker: T) => asignacionOf(worker)?.FechaInicio ?? ''
  const byStart = workers.toSorted((a, b) => startOf(a).localeCompare(startOf(b)))
  return briefNamesOf(byStart, worker => `${nameOf(worker)} (${startTextOf(asignacionOf(worker))})`)
}

/** A worker may stand twice, and in another order than the ERP's on a screen that sorts. */
function doingOf(rows: Situacion[], worker: ConId) {
  const doing = rows.flatMap(({ Trabajador, ActividadProduccion, LineaProduccion }) =>
    Trabajador.Id === worker.Id ? [[ActividadProduccion?.Nombre, LineaProduccion?.Nombre]] : [],
  )
  return [...new Set(doing.map(names => names.filter(Boolean).join(' · ')))].sort().join(', ')
}

interface Clocking {
  /** What it is for, unless its activity says it. */
  title?: string
  workers: Trabajador[]
  /** What they begin. Without an activity they end theirs. */
  actividad?: ActividadProduccion
  linea?: Entidad | null
  /** What they are on, as the screen shows it. */
  seen?: Situacion[]
  /** What they are on by now. */
  read: () => Promise<Situacion[]>
  /** The screen has no other way to end an activity, and so asks about those who are on it. */
  mayEnd?: boolean
  /** It has asked already. */
  isEndAsked?: boolean
  marcajesOf: (workers: Trabajador[]) => MarcajeCerco[]
  preloader: string
  tellFailure?: (error: unknown) => unknown
  /** In place of the screen's, when there is no reply. */
  reload?: () => unknown
  /** The screen's finds out what came of a lost reply. */
  shownByReload?: true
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
  const { title, workers, actividad, linea, seen, mayEnd, marcajesOf, preloader, tellFailure, reload } =
    clocking
  const subject = workers.map(({ Id }) => `trabajador:${Id}` as const)
  const wasInDoubt = openWrites('marcaje', subject).length > 0
  const what = [title, briefNamesOf(workers), actividad?.Nombre, linea?.Nombre].filter(Boolean).join(' · ')
  const entries = workers.map(worker => entryOf(worker, actividad, linea))
  const options = { preloader, tellFailure }

  const rowsOf = (rows: Situacion[], { Id }: Trabajador) =>
    rows.filter(({ Trabajador }) => Trabajador.Id === Id)

  /** Somebody has always just clocked out at a terminal. The others do not wait for that, unless all have gone. */
  function stillIn(rows: Situacion[]) {
    const here = workers.filter(worker => rowsOf(rows, worker).length)
    return here.length ? here : workers
  }

  /** Who still needs it. */
  const othersThan = (rows: Situacion[]) =>
    stillIn(rows).filter(
      worker =>
        !actividad || !rowsOf(rows, worker).some(row => isOn(row, actividad, linea) && !row.isBegunAgain),
    )

  function objection(now: Situacion[]) {
    const others = othersThan(now)
    const wereOnIt = !wasInDoubt && !(seen && othersThan(seen).length)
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
  async function askToEnd(steps: ErpSteps, now: Situacion[]) {
    const names = briefNamesSince(stillIn(now), worker => rowsOf(now, worker)[0])
    if (!(await steps.ask(() => confirm({ text: t('presence.record.endQuestion', { names }) })))) return
    const onIt = (rows: Situacion[]) =>
      stillIn(now).filter(worker =>
        rowsOf(rows, worker).some(row => !!actividad && isOn(row, actividad, linea)),
      )
    // Who has clocked out at a terminal meanwhile would be clocked in again.
    const atAnswer = await steps.onNow({
      read: () => steps.read(clocking.read, options),
      objection: rows =>
        !onIt(rows).length && t('presence.record.goneSince', { names: briefNamesOf(workers) }),
    })
    return atAnswer && onIt(atAnswer)
  }

  async function work(steps: ErpSteps) {
    const now = await steps.onNow({ read: () => steps.read(clocking.read, options), objection })
    if (!now) return
    const others = othersThan(now)
    const ending = !others.length && (clocking.isEndAsked ? stillIn(now) : await askToEnd(steps, now))
    const clocked = ending || others
    if (!clocked.length) return

    const marcajes = marcajesOf(clocked)
    const reply = await steps.writeReply(() => callMakeNewRecordsWorkers(marcajes), {
      ...options,
      reload,
      counts: 'inOperation',
    })
    if (reply && !reply.Valor) await clocking.onRefused(reply)
    const here = ending || stillIn(now)
    const gone = workers.filter(worker => !here.includes(worker))
    const onIt = here.filter(worker => !clocked.includes(worker))
    if (reply?.Valor && gone.length)
      BkNotification.Toast(t('presence.record.goneSince', { names: briefNamesOf(gone) }), LEFT_OUT_MS)
    // Whoever has forgotten to end yesterday's would work without a clocking.
    if (reply?.Valor && onIt.length)
      BkNotification.Toast(
        t('presence.record.wereOnIt', { names: briefNamesSince(onIt, worker => rowsOf(now, worker)[0]) }),
        LEFT_OUT_MS,
      )
    await clocking.andThen?.(steps, !!reply?.Valor)
    return reply?.Valor
  }

  return erp.operation(work, {
    subject,
    counts: {
      as: 'marcaje',
      what,
      sent: entries,
      entries,
      onDone: clocking.onDone,
      shownByReload: clocking.shownByReload,
      // Without a reply the work itself finds out what came of it.
      decide: async earlier =>
        earlier.stage === 'givenUp' ? askIfDone(earlier, entries) : { send: entries },
    },
  })
}
