import { readRecord, webStorage } from '@tillora/common/storage/webStorage'
import { shallowReactive } from 'vue'
import { useAppConfigStore } from '@/js/stores/appConfig'

/**
 * What a write changes, as kind and id: "punto:12", "pedidoVenta:7", "pedidoVenta:new".
 * A screen that may show any of a kind says "planificacion:all". What is read into a record is a place of its own
 * within that: "ordenCarga:121/46002".
 */
export type Subject = `${string}:${string | number}`
export type Subjects = Subject | Subject[] | null | undefined

/** Work that must happen once. Screens that do the same work name the same. */
export type Work =
  | 'albaran'
  | 'almacen'
  | 'cajas'
  | 'consumos'
  | 'correo'
  | 'distribuir'
  | 'enlaces'
  | 'incidencia'
  | 'kilos'
  | 'lineasCarga'
  | 'listin'
  | 'marcaje'
  | 'ordenCarga'
  | 'ordenProduccion'
  | 'pale'
  | 'parada'
  | 'paradaKilos'
  | 'parte'
  | 'pedidoVenta'
  | 'picking'
  | 'planificar'
  | 'recuento'
  | 'recuperacion'
  | 'retornable'
  | 'retrabajo'
  | 'tickaje'
  | 'trayecto'
  | 'volcado'

/** A page, or a part of one, that calls the ERP. */
export interface Screen {
  shows: () => Subjects
  /** Whether the user sees it, and so can answer its questions. */
  isInFront: () => boolean
  /** After a change of these. */
  reload: (subjects: Subjects) => unknown
  /** When it last began to load what it shows. */
  loadedAt: () => number
}

/** How a part of the work has ended. A refusal comes with its reason. */
export type Ending = 'done' | 'unanswered' | 'unsent' | { reason: string }

/** A tap or a reading that writes, until somebody has seen its outcome. */
export interface Tap<Sent = unknown> {
  /** In the operator's words. */
  what: string
  user?: string
  at: number
  /** How its parts have ended, by their names. */
  endings: Record<string, Ending>
  subjects: Subjects
  /** Only what counts at each call has this, and may have the keys of what was entered. */
  as?: Work
  entries?: string[]
  sent: Sent
  /**
   * `waiting`: it holds its place. `givenUp`: nobody waits any more, but it runs on. `repeated`: it has ended, and was
   * sent again; only the end of that shows what it means. `unanswered`: no reply will come. `done`: a screen that was
   * open by then may hold the same once more.
   */
  stage: 'waiting' | 'givenUp' | 'repeated' | 'unanswered' | 'done' | 'refused'
  sender?: Screen
  /** The screens that may hold the same once more, when it is `done`. */
  heldBy?: Screen[]
  /** The next one at its place, which the operator sends all the same. */
  overtakenBy?: Tap
  /** A look after no reply has found it. That does not tell this one from its repeat. */
  isFound?: boolean
  /** The part that such a look has not found. The ERP may still be at work: the next one looks again before it is sent. */
  missing?: { part: string; look: () => Promise<boolean | undefined> }
  /** What it was to send is recorded meanwhile. */
  isNeedless?: boolean
  /** By the app, until the ERP has answered: nobody is told how one try has gone. */
  isRetried?: boolean
}

export type Told = Pick<Tap, 'what' | 'user' | 'at' | 'endings'>

/** Whether the ERP may have got any of it. */
export const hasSent = ({ endings }: Told) => Object.values(endings).some(ending => ending !== 'unsent')

/** Whether any of it may count: what the ERP has refused does not. */
export const mayCount = ({ endings }: Told) =>
  Object.values(endings).some(ending => ending === 'done' || ending === 'unanswered')

const KEY = 'openWrites'
const { writes = [], unseen = [] } = (readRecord(KEY) ?? {}) as {
  writes?: (Tap & { isPart?: boolean })[]
  unseen?: Told[]
}
/** Earlier versions also kept the parts, and endings of whole operations only. */
const kept = writes.flatMap(({ isPart, ...tap }) =>
  isPart ? [] : { ...tap, endings: tap.endings ?? { [tap.what]: 'unanswered' } },
)

/** Taps that count survive a restart, a sign-out and another user. */
const taps = shallowReactive(
  kept
    .filter(tap => tap.as && hasSent(tap))
    .map(tap => shallowReactive<Tap>({ ...tap, stage: 'unanswered' })),
)
export const screens = new Set<Screen>()

/** For the next sign-in. What was under way when the app ended belongs to it. */
const untold: Told[] = [...unseen, ...kept.filter(({ stage }) => stage !== 'unanswered')]

let isToBeStored = false
/** A browser that reloads the page lets its requests fail first, and nobody sees that. No further task runs then. */
const nextTask = new MessageChannel()
nextTask.port1.onmessage = function storeNow() {
  isToBeStored = false
  const open = taps.filter(({ stage, isRetried }) => stage !== 'repeated' && stage !== 'done' && !isRetried)
  const plain = open.map(({ sender, overtakenBy, missing, ...tap }) => tap)
  webStorage.setItem(KEY, JSON.stringify({ writes: plain, unseen: untold }))
}

/** Once for what changes together. */
export function store() {
  if (!isToBeStored) nextTask.port2.postMessage(null)
  isToBeStored = true
}

export function tellAtSignIn(work: Told) {
  untold.push(work)
  store()
}

export function takeUntold() {
  if (untold.length) store()
  return untold.splice(0)
}

export function add(tap: Tap) {
  taps.push(tap)
  store()
}

export const isOpen = (tap: Tap) => taps.includes(tap)

export function close(...closed: Tap[]) {
  for (const tap of closed) if (isOpen(tap)) taps.splice(taps.indexOf(tap), 1)
  if (closed.length) store()
}

/** For what waits for its turn on the device: should the app end before, it is told. Gives what takes it off again. */
export function keepUnsent(what: string) {
  const user = useAppConfigStore().userLoginData?.UserName
  const waiting: Tap = {
    what,
    user,
    at: Date.now(),
    endings: { [what]: 'unsent' },
    subjects: null,
    sent: undefined,
    stage: 'waiting',
  }
  add(waiting)
  return () => close(waiting)
}

/** For a change of server, and nothing else. */
export const dropOpenWrites = () => void taps.splice(0)

const covers = (subject: Subject, other: Subject) =>
  subject === other ||
  other.startsWith(`${subject}/`) ||
  (subject.endsWith(':all') && other.startsWith(subject.slice(0, -'all'.length)))

export const overlap = (some: Subjects, others: Subjects) =>
  [some]
    .flat()
    .some(one => one && [others].flat().some(other => other && (covers(one, other) || covers(other, one))))

const at = (subjects: Subjects, stage: Tap['stage']) =>
  taps.filter(tap => tap.stage === stage && overlap(tap.subjects, subjects))

/** What holds one of these. Reactive. */
export const waitingAt = (subjects: Subjects) => at(subjects, 'waiting')[0]

/** Reactive. */
export const isLocked = (subjects: Subjects) => !!waitingAt(subjects)

/** What goes on there although nobody waits for it. Reactive. */
export const runningOn = (subjects: Subjects) => at(subjects, 'givenUp')

/** For a notice on the screen, and for guards: what waits for an answer is unsent work. Reactive. */
export const openWrites = <Sent>(as: Work, subjects: Subjects) =>
  taps.filter(tap => tap.as === as && overlap(tap.subjects, subjects)) as readonly Tap<Sent>[]

/** Those that are on their way, or may be recorded without anybody knowing. */
export const unansweredWrites = <Sent>(as: Work, subjects: Subjects) =>
  openWrites<Sent>(as, subjects).filter(({ stage }) => stage !== 'done')

/** Whether one of that name is on its way, or may be recorded without anybody knowing. */
export const isUnanswered = (what: string) => taps.some(tap => tap.what === what && tap.stage !== 'done')

/** Gives the function that ends it. */
export function watchTaps(screen: Screen) {
  screens.add(screen)
  return () => {
    screens.delete(screen)
    // What was opened meanwhile, even the home page, does not count without a screen that shows something.
    const isHeld = ({ heldBy = [] }: Tap) => heldBy.some(other => screens.has(other) && other.shows())
    close(...taps.filter(tap => tap.stage === 'done' && !isHeld(tap)))
  }
}

export const overtakenBy = (later: Tap) => taps.filter(tap => tap.overtakenBy === later)

/** It was not recorded: what it was sent in place of may be, after all, or gives way to the one after it. */
export function giveWay(refused: Tap) {
  for (const tap of overtakenBy(refused)) tap.overtakenBy = refused.overtakenBy
}

/** The later one that has taken its place. What counts gives way to its like alone. */
export const successorOf = ({ as, overtakenBy: later }: Tap) => (!as || as === later?.as ? later : undefined)

/** What the next one at its place has to ask about first. One that only reads has no name, and nothing to ask. */
export const earlierThan = (next: Tap) =>
  taps.filter(tap => {
    if (!next.what || tap === next || !overlap(tap.subjects, next.subjects)) return false
    const isAlike = !!next.as && next.as === tap.as
    if (tap.stage === 'givenUp') return isAlike ? !successorOf(tap) : !tap.overtakenBy
    return isAlike && (tap.stage === 'unanswered' || (tap.stage === 'done' && next.sender !== tap.sender))
  })
