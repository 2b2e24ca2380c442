/*
 * Describes as data what a crew can do: start, pause and resume, for the route and for the part.
 * useRepairPartsPauseResume works through such a description: it counts the candidates, loads them
 * if there may be several, asks for a position where needed and then calls send. The route and
 * part variants of pause and resume share their candidates and request, and differ in their texts
 * and in whether they ask for a position.
 */
import type { DatosParteReparacion, PuestoTrabajo, WorkPart } from '@tillora/common/reparaciones'
import type { Respuesta } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import { SelectionActions } from '@/js/enums/externalRepairParts'
import { asListOrNone } from '@/js/services/asListOrNone'
import {
  callFetchActiveWorkers,
  callFetchExpectedWorkers,
  callFetchInactiveWorkers,
  callRegisterPauseAction,
  callRegisterResumeAction,
  callStartPart,
  callStartRoute,
} from '@/js/services/repairs/work'

/** Something that some of a part's workers do. Its texts are message keys. */
export interface CrewAction {
  /**
   * Shared by the route and part variants. It decides whether an abandoned choice may go on and
   * whether a refused one keeps its position.
   */
  kind: SelectionActions
  /** The workers who could do it. With more than one, the user chooses. */
  candidates: {
    /**
     * Worked out from the part at hand, without a request. Up to 1 the user's own worker is taken
     * and load is not called.
     */
    count: (part: WorkPart) => number
    load: (idParte: number) => Promise<Trabajador[]>
    loading: string
    failed: string
  }
  /**
   * When false, send receives null as the position.
   */
  asksPosition: boolean
  name: string
  /**
   * Id is that of the part. The position holds for all the workers given.
   */
  send: (Id: number, workers: Trabajador[], position: PuestoTrabajo | null) => Promise<Respuesta>
  sending: string
  done: string
  failed: string
}

const expected: CrewAction['candidates'] = {
  count: part => part.NumeroTrabajadoresPrevistos,
  load: callFetchExpectedWorkers,
  loading: 'repairs.workers.loadingExpected',
  failed: 'repairs.workers.expectedFailed',
}
/**
 * With 3 expected and 1 active the count is 3, so the list is loaded. If it then holds the user
 * alone, nobody has to be chosen.
 */
const active: CrewAction['candidates'] = {
  // The only one at work may be a colleague.
  count: part => Math.max(part.NumeroTrabajadoresActivos, part.NumeroTrabajadoresPrevistos),
  load: idParte => asListOrNone(callFetchActiveWorkers(idParte)),
  loading: 'repairs.workers.loadingActive',
  failed: 'repairs.workers.activeFailed',
}
const inactive: CrewAction['candidates'] = {
  // With 3 expected and 1 active, 2 are left and the list is loaded; with 2 and 1 the user is
  // taken. More active than expected gives a negative number, which also loads nothing.
  count: part => part.NumeroTrabajadoresPrevistos - part.NumeroTrabajadoresActivos,
  load: idParte => asListOrNone(callFetchInactiveWorkers(idParte)),
  loading: 'repairs.workers.loadingInactive',
  failed: 'repairs.workers.inactiveFailed',
}

/**
 * Turns a service call into a send that puts the workers, by Id and with one common position,
 * under ParteProduccionReal.
 */
const atPosition =
  (call: (datos: DatosParteReparacion) => Promise<Respuesta>): CrewAction['send'] =>
  (Id, workers, position) => {
    // No position stays null in the request, whereas a position without an Id goes out as 0.
    const PuestoTrabajo = position && { Id: position.Id ?? 0 }
    const Trabajadores = workers.map(worker => ({ Trabajador: { Id: worker.Id }, PuestoTrabajo }))
    return call({ ParteProduccion: { Id, ParteProduccionReal: { Trabajadores } } })
  }

const pause = { kind: SelectionActions.PAUSE, candidates: active, send: atPosition(callRegisterPauseAction) }
/**
 * Whether a position is asked is left to the entries: resumeRoute does without, resumePart needs
 * one.
 */
const resume = {
  kind: SelectionActions.RESUME,
  candidates: inactive,
  send: atPosition(callRegisterResumeAction),
}

/**
 * With satisfies the entries are checked as CrewAction while their keys stay known, so a misspelt
 * action name fails to compile.
 */
export const CREW_ACTIONS = {
  startRoute: {
    kind: SelectionActions.START_ROUTE,
    candidates: expected,
    asksPosition: false,
    // Unlike atPosition, this sends the whole worker records beside the part, and no position.
    send: (Id, Trabajadores) => callStartRoute({ ParteProduccion: { Id }, Trabajadores }),
    name: 'repairs.route.start',
    sending: 'repairs.route.starting',
    done: 'repairs.route.started',
    failed: 'repairs.route.startFailed',
  },
  pauseRoute: {
    ...pause,
    asksPosition: true,
    name: 'repairs.route.pause',
    sending: 'repairs.route.pausing',
    done: 'repairs.route.paused',
    failed: 'repairs.route.pauseFailed',
  },
  resumeRoute: {
    ...resume,
    asksPosition: false,
    name: 'repairs.route.resume',
    sending: 'repairs.route.resuming',
    done: 'repairs.route.resumed',
    failed: 'repairs.route.resumeFailed',
  },
  startPart: {
    kind: SelectionActions.START_PART,
    candidates: expected,
    asksPosition: true,
    send: atPosition(callStartPart),
    name: 'repairs.part.start',
    sending: 'repairs.part.starting',
    done: 'repairs.part.started',
    failed: 'repairs.part.startFailed',
  },
  pausePart: {
    ...pause,
    asksPosition: true,
    name: 'common.pause',
    sending: 'repairs.part.pausing',
    done: 'repairs.part.paused',
    failed: 'repairs.part.pauseFailed',
  },
  resumePart: {
    ...resume,
    asksPosition: true,
    name: 'common.resume',
    sending: 'repairs.part.resuming',
    done: 'repairs.part.resumed',
    failed: 'repairs.part.resumeFailed',
  },
} satisfies Record<string, CrewAction>
