import { shallowReactive } from 'vue'

/** What a write changes, as kind and id: "punto:12", "pedidoVenta:7", "pedidoVenta:new". */
export type Subject = `${string}:${string | number}`
export type Subjects = Subject | Subject[] | null | undefined

/** A page, or a part of one, that calls the ERP. */
export interface Screen {
  shows: () => Subjects
  isLeft: () => boolean
  reload: () => unknown
}

/** The writes that wait for their reply. They are kept here because their page may be gone by then. */
const locks = shallowReactive(new Set<{ subjects: Subjects; holder: Screen }>())
const screens = new Set<Screen>()

const overlap = (some: Subjects, others: Subjects) =>
  [some].flat().some(subject => subject && [others].flat().includes(subject))

/** Whether a write to one of these waits for its reply, apart from the `asker`'s own. Reactive. */
export const isLocked = (subjects: Subjects, asker?: Screen) =>
  [...locks].some(lock => lock.holder !== asker && overlap(lock.subjects, subjects))

/** Gives the function that ends it. */
export function watchLocks(screen: Screen) {
  screens.add(screen)
  return () => void screens.delete(screen)
}

/** Gives the function that unlocks. The screens that cannot hear of the outcome from the holder then reload. */
export function lock(subjects: Subjects, holder: Screen) {
  const held = { subjects, holder }
  const neighbours = new Set(screens)
  locks.add(held)
  return () => {
    locks.delete(held)
    for (const screen of screens)
      if ((holder.isLeft() || !neighbours.has(screen)) && overlap(screen.shows(), subjects)) screen.reload()
  }
}
