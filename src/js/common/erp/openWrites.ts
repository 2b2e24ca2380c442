import { readRecord, webStorage } from '@tillora/common/storage/webStorage'
import { shallowReactive } from 'vue'

/**
 * What a write changes, as kind and id: "punto:12", "pedidoVenta:7", "pedidoVenta:new".
 * A screen that may show any of a kind says "planificacion:all".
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
  reload: () => unknown
}

/** A write, from the tap until somebody has seen its outcome. */
export interface Open<Sent = unknown> {
  /** Only a write that counts at each call has one. */
  as?: Work
  subjects: Subjects
  what?: string
  sent: Sent
  user?: string
  at: number
  /**
   * `givenUp`: nobody waits any more, but the reply may still come. `unanswered`: none will come.
   * `done`: the reply is there, but a screen that did not send it may hold the same once more.
   */
  stage: 'waiting' | 'givenUp' | 'unanswered' | 'done'
  sender?: Screen
  /** Those screens, when it is `done`, and whether each has shown the place by itself. */
  unaware?: Map<Screen, boolean>
  /** What the operator said of it, while its reply could still come. */
  answer?: 'done' | 'again'
  /** By a write of another kind, which the operator has let past. Its like still asks. */
  isOvertaken?: true
}

const KEY = 'openWrites'

/** All open writes of all screens. Those that count survive a restart, a sign-out and another user. */
const writes = shallowReactive(
  ((readRecord(KEY)?.writes ?? []) as Open[]).map(write => shallowReactive(write)),
)
export const screens = new Set<Screen>()

function store() {
  const kept = writes.flatMap(({ as, subjects, what, sent, user, at, stage }) =>
    as && stage !== 'done' ? { as, subjects, what, sent, user, at, stage: 'unanswered' } : [],
  )
  webStorage.setItem(KEY, JSON.stringify({ writes: kept }))
}

export function add(write: Open) {
  writes.push(write)
  if (write.as) store()
}

export function close(write: Open) {
  const position = writes.indexOf(write)
  if (position < 0) return
  writes.splice(position, 1)
  if (write.as) store()
}

/** For a change of server, and nothing else. */
export const dropOpenWrites = () => void writes.splice(0)

const covers = (subject: Subject, other: Subject) =>
  subject === other || (subject.endsWith(':all') && other.startsWith(subject.slice(0, -'all'.length)))

export const overlap = (some: Subjects, others: Subjects) =>
  [some]
    .flat()
    .some(one => one && [others].flat().some(other => other && (covers(one, other) || covers(other, one))))

/** Whether a write to one of these waits for its reply, apart from the `asker`'s own. Reactive. */
export const isLocked = (subjects: Subjects, asker?: Screen) =>
  writes.some(
    write => write.stage === 'waiting' && write.sender !== asker && overlap(write.subjects, subjects),
  )

/** For a notice on the screen, and for guards: what waits for an answer is unsent work. Reactive. */
export const openWrites = <Sent>(as: Work, subjects: Subjects) =>
  writes.filter(write => write.as === as && overlap(write.subjects, subjects)) as readonly Open<Sent>[]

/** An asker that does not itself show the place writes for a part of its page that does. */
const mayRepeat = ({ unaware, subjects }: Open, asker: Screen) =>
  !!unaware?.size && (unaware.has(asker) || !overlap(asker.shows(), subjects))

/** The earlier write that the next one at this place has to ask about, apart from those that are `settled`. */
export const openBefore = (
  subjects: Subjects,
  as: Work | undefined,
  asker: Screen,
  settled?: ReadonlyMap<Open, unknown>,
) =>
  writes.find(
    write =>
      !settled?.has(write) &&
      overlap(write.subjects, subjects) &&
      ((write.stage === 'givenUp' && (!write.isOvertaken || write.as === as)) ||
        (as && write.as === as && (write.stage === 'unanswered' || mayRepeat(write, asker)))),
  )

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
