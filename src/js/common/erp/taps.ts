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
  /** Called when one of these has changed. */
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
  /** Only for what would count twice. `entries` are the keys of what was entered. */
  as?: Work
  entries?: string[]
  sent: Sent
  /**
   * `waiting`: it holds its place. `givenUp`: nobody waits any more, but it runs on. `repeated`: it has ended, but
   * was sent again meanwhile, and the end of that one is waited for. `unanswered`: no reply will come. `done`: a
   * screen that was open by then may still offer the same.
   */
  stage: 'waiting' | 'givenUp' | 'repeated' | 'unanswered' | 'done' | 'refused'
  sender?: Screen
  /** The screens that may still offer the same when it is `done`. */
  heldBy?: Screen[]
  /** The next tap at its place, which the operator has sent although this one had no outcome. */
  overtakenBy?: Tap
  /** After a lost reply the ERP was found to have it. That may also be its repeat. */
  isFound?: boolean
  /** The part that was not found then. The ERP may still be at work: the next tap looks again first. */
  missing?: { part: string; look: () => Promise<boolean | undefined> }
  /** The same has been recorded meanwhile, so it is not sent. */
  isNeedless?: boolean
  /** The app sends it again by itself until the ERP answers, so a single failure is not told. */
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

/** Told at the next sign-in, with what was under way when the app ended. */
const untold: Told[] = [...unseen, ...kept.filter(({ stage }) => stage !== 'unanswered')]

let isToBeStored = false
/**
 * Stored one task later. A page that is being reloaded lets its requests fail first, and never gets to that task: what
 * was under way stays stored as such.
 */
const nextTask = new MessageChannel()
nextTask.port1.onmessage = function storeNow() {
  isToBeStored = false
  const open = taps.filter(({ stage, isRetried }) => stage !== 'repeated' && stage !== 'done' && !isRetried)
  const plain = open.map(({ sender, overtakenBy, missing, ...tap }) => tap)
  webStorage.setItem(KEY, JSON.stringify({ writes: plain, unseen: untold }))
}

/** What changes together is stored once. */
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

/**
 * For what waits on the device for its turn: if the app ends first, the next sign-in tells that it was not sent.
 * Gives the function that takes it off again.
 */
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

/** Only for a change of server. */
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

/** The tap that holds one of these places. Reactive. */
export const waitingAt = (subjects: Subjects) => at(subjects, 'waiting')[0]

/** Reactive. */
export const isLocked = (subjects: Subjects) => !!waitingAt(subjects)

/** What goes on there although nobody waits for it. Reactive. */
export const runningOn = (subjects: Subjects) => at(subjects, 'givenUp')

/** For notices, and for the question before leaving. Reactive. */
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
    // A page that shows no record, such as the home page, cannot offer the same again.
    const isHeld = ({ heldBy = [] }: Tap) => heldBy.some(other => screens.has(other) && other.shows())
    close(...taps.filter(tap => tap.stage === 'done' && !isHeld(tap)))
  }
}

export const overtakenBy = (later: Tap) => taps.filter(tap => tap.overtakenBy === later)

/** After a refusal: earlier taps that had given way to it stand again, or give way to the one after it. */
export function giveWay(refused: Tap) {
  for (const tap of overtakenBy(refused)) tap.overtakenBy = refused.overtakenBy
}

/** The later tap that has taken its place. What would count twice gives way only to one of its kind. */
export const successorOf = ({ as, overtakenBy: later }: Tap) => (!as || as === later?.as ? later : undefined)

/** What must be settled before the next tap at its place is sent. A tap without a name only reads. */
export const earlierThan = (next: Tap) =>
  taps.filter(tap => {
    if (!next.what || tap === next || !overlap(tap.subjects, next.subjects)) return false
    const isAlike = !!next.as && next.as === tap.as
    if (tap.stage === 'givenUp') return isAlike ? !successorOf(tap) : !tap.overtakenBy
    return isAlike && (tap.stage === 'unanswered' || (tap.stage === 'done' && next.sender !== tap.sender))
  })
