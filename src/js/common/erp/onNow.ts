import { t } from '@/js/i18n'

/** The record that a write builds on. The screen may be hours old, and other tablets change it. */
export type Basis<Shown> = Reading<Shown> & (Compared<Shown> | Judged<Shown>)

interface Reading<Shown> {
  /** The record's name, for every text about it. Default: that of the operation. */
  what?: string
  /** Reads it again by one of the operation's reads. Null when it is gone, undefined when the ERP does not say. */
  read: () => Promise<Shown | null | undefined>
  /** As the operator saw it when deciding. With it, a difference that is found twice becomes a question. */
  shown?: Shown
}

interface Compared<Shown> {
  shown: Shown
  /** What must be the same in both, by its name on the screen. */
  judgedBy: (record: Shown) => { [name: string]: Figure }
}

interface Judged<Shown> {
  /** Why nothing may be sent, where comparing figures would not say it. Default: nothing. */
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
 * Whether the same difference has been told before, and the screen has loaded again since. Then perhaps nothing
 * has changed, and the ERP only answers the two requests differently.
 */
export function isToldAgain(what: string, reason: string, loadedAt: number) {
  const last = told.get(what)
  if (last?.reason === reason) return loadedAt >= last.at
  told.set(what, { reason, at: Date.now() })
  return false
}
