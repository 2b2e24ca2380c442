import { t } from '@/js/i18n'

/** What a write rests on: screens are hours old, and other tablets work. */
export type Basis<Shown> = Reading<Shown> & (Compared<Shown> | Judged<Shown>)

interface Reading<Shown> {
  /** The record's name, for every text about it. Default: that of the operation. */
  what?: string
  /** Reads it again by one of the operation's reads. Null when it is gone, undefined when the ERP does not say. */
  read: () => Promise<Shown | null | undefined>
}

interface Compared<Shown> {
  /** As the ERP had it when the operator decided, before any question. */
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
  const before = judgedBy(shown)
  const changes = Object.entries(judgedBy(now)).flatMap(([name, value]) =>
    shownAs(value) === shownAs(before[name]) ? [] : `${name}: ${shownAs(before[name])} → ${shownAs(value)}`,
  )
  return changes.length ? t('common.onNow.changed', { changes: changes.join('\n') }) : undefined
}
