import { readRecord, webStorage } from '@tillora/common/storage/webStorage'
import { shallowReactive } from 'vue'
import { useAppConfigStore } from '@/js/stores/appConfig'
import type { Job } from './job'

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
  isLeft: () => boolean
  /** Whether the user sees it, and so can answer its questions. */
  isInFront: () => boolean
  /** After a write to these. */
  reload: (subjects: Subjects) => unknown
}

/** How a part of some work has ended. A refusal comes with its reason. */
export type Ending = 'done' | 'unanswered' | 'unsent' | { reason: string }

/** Work whose end nobody has seen, with its parts by name. */
export interface Unseen {
  what: string
  user?: string
  at: number
  endings: Record<string, Ending>
}

/** A write, or a whole operation, from the tap until somebody has seen its outcome. */
export interface Open<Sent = unknown> {
  /** Only what counts at each call has one. */
  as?: Work
  subjects: Subjects
  what?: string
  sent: Sent
  /** The keys of the entries that it sends. */
  entries?: string[]
  user?: string
  at: number
  /**
   * `asking`: an operation between its writes. `givenUp`: nobody waits any more, but it runs on. `unanswered`: no
   * reply will come. `done`: the reply is there, but a screen that did not send it may hold the same once more.
   */
  stage: 'asking' | 'waiting' | 'givenUp' | 'unanswered' | 'done'
  /** Whether the ERP has accepted it, as soon as that is known. */
  isDone?: boolean
  sender?: Screen
  job?: Job
  /** Of a whole operation: its parts so far. */
  endings?: Unseen['endings']
  /** Those screens, when it is `done`, and whether each has shown the place by itself. */
  unaware?: Map<Screen, boolean>
  /** While its reply could still come, the operator said that it is done, or sent it again, or something else. */
  answer?: 'done' | 'again' | 'another'
  /** What is to be sent after that answer. */
  next?: Job
}

const KEY = 'openWrites'
const kept = (readRecord(KEY) ?? {}) as { writes?: (Open & { isPart?: boolean })[]; unseen?: Unseen[] }

/** All open writes of all screens. Those that count survive a restart, a sign-out and another user. */
const writes = shallowReactive(
  (kept.writes ?? [])
    .filter(({ as, endings }) => as && (!endings || Object.keys(endings).length))
    .map(write => shallowReactive<Open>({ ...write, stage: 'unanswered' })),
)
export const screens = new Set<Screen>()

/** To be told at the next sign-in. What was under way when the app ended belongs to it. */
const unseen: Unseen[] = [
  ...(kept.unseen ?? []),
  ...(kept.writes ?? []).flatMap(({ what, user, at, stage, isPart, endings }) =>
    what && stage !== 'unanswered' && !isPart
      ? { what, user, at, endings: endings ?? { [what]: 'unanswered' as const } }
      : [],
  ),
]

function storeNow() {
  isToBeStored = false
  const open = writes.flatMap(({ as, subjects, what, sent, entries, user, at, stage, endings, job }) =>
    // What goes on without the user, as a synchronisation, has no name for its job.
    what && stage !== 'done' && (as || !job || job.what)
      ? { as, subjects, what, sent, entries, user, at, stage, endings, isPart: !endings && job?.isWhole }
      : [],
  )
  webStorage.setItem(KEY, JSON.stringify({ writes: open, unseen }))
}

let isToBeStored = false
/** A browser that reloads the page lets its requests fail first, and nobody sees that. No further task runs then. */
const nextTask = new MessageChannel()
nextTask.port1.onmessage = storeNow

/** Once for what changes together. */
export function store() {
  if (!isToBeStored) nextTask.port2.postMessage(null)
  isToBeStored = true
}

export function tellAtSignIn(work: Unseen) {
  unseen.push(work)
  store()
}

export function takeUnseen() {
  const taken = unseen.splice(0)
  if (taken.length) store()
  return taken
}

export function add(write: Open) {
  writes.push(write)
  if (write.what) store()
}

export function close(write: Open) {
  const position = writes.indexOf(write)
  if (position < 0) return
  writes.splice(position, 1)
  if (write.what) store()
}

/** For what waits for its turn on the device: should the app end before, it is told. Gives what takes it off again. */
export function keepUnsent(what: string) {
  const endings = { [what]: 'unsent' as const }
  const user = useAppConfigStore().userLoginData?.UserName
  const waiting: Open = {
    subjects: null,
    what,
    sent: undefined,
    user,
    at: Date.now(),
    stage: 'asking',
    endings,
  }
  add(waiting)
  return () => close(waiting)
}

/** For a change of server, and nothing else. */
export const dropOpenWrites = () => void writes.splice(0)

const covers = (subject: Subject, other: Subject) =>
  subject === other ||
  other.startsWith(`${subject}/`) ||
  (subject.endsWith(':all') && other.startsWith(subject.slice(0, -'all'.length)))

export const overlap = (some: Subjects, others: Subjects) =>
  [some]
    .flat()
    .some(one => one && [others].flat().some(other => other && (covers(one, other) || covers(other, one))))

/** The write to one of these that waits for its reply, apart from the `asker`'s own. Reactive. */
export const waitingAt = (subjects: Subjects, asker?: Screen) =>
  writes.find(
    write => write.stage === 'waiting' && write.sender !== asker && overlap(write.subjects, subjects),
  )

/** Reactive. */
export const isLocked = (subjects: Subjects) => !!waitingAt(subjects)

/** For a notice on the screen, and for guards: what waits for an answer is unsent work. Reactive. */
export const openWrites = <Sent>(as: Work, subjects: Subjects) =>
  writes.filter(write => write.as === as && overlap(write.subjects, subjects)) as readonly Open<Sent>[]

/** The writes at these that go on although nobody waits for them. */
export const runningOn = (subjects: Subjects) =>
  writes.filter(write => write.stage === 'givenUp' && overlap(write.subjects, subjects))

/** An asker that does not itself show the place writes for a part of its page that does. */
const mayRepeat = ({ unaware, subjects }: Open, asker: Screen) =>
  !!unaware?.size && (unaware.has(asker) || !overlap(asker.shows(), subjects))

/** The earlier write that the next one at this place has to ask about, apart from those that are `settled`. */
export function openBefore(
  subjects: Subjects,
  as: Work | undefined,
  asker: Screen,
  job: Job,
  settled?: ReadonlyMap<Open, unknown>,
) {
  /** What the operator has let past is asked about by its like alone. */
  const asks = (write: Open) =>
    write.job !== job &&
    overlap(write.subjects, subjects) &&
    ((write.stage === 'givenUp' && !write.job?.isStopped()) ||
      (as && write.as === as && (['givenUp', 'unanswered'].includes(write.stage) || mayRepeat(write, asker))))
  const found = writes.filter(asks)
  /** One question for an operation: about what counts, else about the part that is under way. */
  const isSpokenFor = (write: Open) =>
    !write.as &&
    found.some(other => other !== write && other.job === write.job && (other.as || write.endings))
  return found.find(write => !settled?.has(write) && !isSpokenFor(write))
}

/** A screen that is gone, or has been shown the outcome, can no longer repeat a write that is `done`. */
export function takeAsSeen(write: Open, screen: Screen) {
  if (!write.unaware?.delete(screen)) return
  // What was opened meanwhile, even the home page, does not count without a screen that shows the place.
  const others = [...write.unaware]
  if (!others.some(([{ shows }, hasShownIt]) => hasShownIt || overlap(shows(), write.subjects))) close(write)
}

export function takeAsUnaware(write: Open, screen: Screen) {
  if (screen.isLeft()) return
  write.unaware = new Map(write.unaware).set(screen, true)
  if (!writes.includes(write)) add(write)
}

/** Gives the function that ends it. */
export function watchWrites(screen: Screen) {
  screens.add(screen)
  // Opened from one that is unaware, it may have been handed the same.
  for (const { unaware } of writes) if (unaware?.size) unaware.set(screen, false)
  return () => {
    screens.delete(screen)
    for (const write of [...writes]) takeAsSeen(write, screen)
  }
}
