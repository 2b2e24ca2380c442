import { t } from '@/js/i18n'

/** What a write rests on: screens are hours old, and other tablets work. */
export interface Basis<Shown> {
  /** The record's name, for every text about it. Default: that of the operation. */
  what?: string
  /** Reads it again by one of the operation's reads. Null when it is gone, undefined when the ERP does not say. */
  read: () => Promise<Shown | null | undefined>
  /** As the ERP had it when the operator decided, before any question. */
  shown: Shown
  /** What must be the same in both, by its name on the screen. */
  judgedBy: (record: Shown) => { [name: string]: string | number | null | undefined }
}

/** Why nothing may be sent: "Palés: 3 → 1". Undefined when all is as it was. */
export function changeSince<Shown>(
  { shown, judgedBy }: Pick<Basis<Shown>, 'shown' | 'judgedBy'>,
  now: Shown | null,
) {
  if (now === null) return t('common.onNow.gone')
  const before = judgedBy(shown)
  const changes = Object.entries(judgedBy(now)).flatMap(([name, value]) =>
    (value ?? '') === (before[name] ?? '') ? [] : `${name}: ${before[name] ?? '–'} → ${value ?? '–'}`,
  )
  return changes.length ? t('common.onNow.changed', { changes: changes.join('\n') }) : undefined
}
