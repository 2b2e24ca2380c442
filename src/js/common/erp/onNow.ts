import { t } from '@/js/i18n'

/** What a write rests on: screens are hours old, and other tablets work. */
export type Basis<Shown> = Reading<Shown> & (Compared<Shown> | Judged<Shown>)

interface Reading<Shown> {
  /** The record's name, for every text about it. Default: that of the operation. */
  what?: string
  /** Reads it again by one of the operation's reads. Null when it is gone, undefined when the ERP does not say. */
  read: () => Promise<Shown | null | undefined>
  /** As the ERP had it when the operator decided, before any question. Without it, what is gone stays refused. */
  shown?: Shown
}

interface Compared<Shown> {
  shown: Shown
  /** What must be the same in both, by its name on the screen. */
  judgedBy: (record: Shown) => { [name: string]: Figure }
}

interface Judged<Shown> {
  /** Why nothing may be sent, in words of its own: where the figures say nothing, or must not show. Default: nothing. */
  objection?: (now: Shown) => string | false | undefined
}

type Figure = string | number | null | undefined

const shownAs = (value: Figure) => (value === '' ? '–' : (value ?? '–'))

/** Why nothing may be sent: "Palés: 3 → 1". Undefined when all is as it was. */
export function changeSince<Shown>(basis: Compared<Shown> | Judged<Shown>, now: Shown | null) {
  if (now === null) return t('common.onNow.gone')
  if (!('judgedBy' in basis)) return basis.objection?.(now)
  const { shown, judgedBy } = basis
  const [before, after] = [judgedBy(shown), judgedBy(now)]
  const changes = Object.keys({ ...before, ...after }).flatMap(name => {
    const [was, is] = [shownAs(before[name]), shownAs(after[name])]
    return was === is ? [] : `${name}: ${was} → ${is}`
  })
  return changes.length ? t('common.onNow.changed', { changes: changes.join('\n') }) : undefined
}

/** The last difference that was told of each record, and when. */
const told = new Map<string, { reason: string; at: number }>()

export const forgetDifference = (what: string) => void told.delete(what)

/**
 * Whether the same has been told already, although the screen has loaded since. Then the ERP may only say it in
 * another way there, and nothing has changed.
 */
export function isToldAgain(what: string, reason: string, loadedAt: number) {
  const last = told.get(what)
  if (last?.reason === reason) return loadedAt >= last.at
  told.set(what, { reason, at: Date.now() })
  return false
}
