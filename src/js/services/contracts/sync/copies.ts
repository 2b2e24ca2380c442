import { t } from '@/js/i18n'
import { isLive, SyncStatus, type New, type Row } from '@/js/repositories/contracts/rows'
import { withIsoDays } from '@/js/utils/date'
import { joinNames } from '@/js/utils/joinNames'
import type { Kind } from './kinds'

/** The ERP rounds the amounts that it is sent to cents. */
const isAlike = (sent: unknown, held: unknown) =>
  typeof sent === 'number' && typeof held === 'number' ? Math.abs(sent - held) < 0.011 : sent === held

/** `sent` has been stored, or been a text, and so has null for what is missing. */
export const areAlike = (sent: unknown[], held: unknown[]) =>
  sent.length === held.length && sent.every((each, index) => isAlike(each ?? null, held[index] ?? null))

/** Without what the ERP may write otherwise: blanks, capitals, and dates, of which only the day counts. */
const plain = (value: unknown) =>
  typeof value === 'string'
    ? withIsoDays(value)
        .replace(/(\d{4}-\d\d-\d\d)[T ]\d\d?:[\d:.]+Z?/g, '$1')
        .replace(/\s/g, '')
        .toUpperCase()
    : value

/** An ERP need not send every member back. */
const areSame = (figures: unknown[], others: unknown[]) =>
  figures.every((each, index) => {
    const other = others[index]
    if (each === undefined || other === undefined) return true
    return Array.isArray(each) && Array.isArray(other)
      ? areAlike(each.map(plain), other.map(plain))
      : isAlike(plain(each) || '', plain(other) || '')
  })

/** The ERP's `record` has become another one than what waits in `row` was made on: that is told, and not sent. */
export function contradicted<Stored extends Row>(kind: Kind<Stored>, row: New<Stored>, record: New<Stored>) {
  const own = kind.describe(row)
  const changed = kind.describe(record).filter(text => text && !own.includes(text))
  const figures = joinNames(...changed) || t('contracts.sync.otherData')
  return { changedInErp: record, sync_error_msg: t('contracts.sync.changedInErp', { figures }) }
}

/** What a change of `stored` notes on its row. `seen`: the copy that the user had in front, if not that. */
export function basisOf<Stored extends Row>(
  kind: Kind<Stored>,
  stored: Stored,
  seen: Stored,
  changes: Partial<Stored>,
): Partial<Row> {
  const figures = kind.figures(seen)
  return {
    builtOn: [figures],
    ...(!areSame(figures, kind.figures(stored)) && contradicted(kind, { ...seen, ...changes }, stored)),
  }
}

/** What a row that waits takes over from the ERP's `record` as it is now. */
export function comparedWith<Stored extends Row>(
  kind: Kind<Stored>,
  row: Stored,
  record: New<Stored>,
): Partial<Row> {
  const figures = kind.figures(record)
  const { builtOn = [figures] } = row
  const isKnown = builtOn.some(copy => areSame(copy, figures))
  if (isKnown || areSame(kind.figures(row), figures))
    return {
      builtOn: isKnown ? builtOn : [...builtOn, figures],
      ...(row.changedInErp && { sync_error_msg: '' }),
    }
  const contradiction = contradicted(kind, row, record)
  if (isLive(row)) return contradiction
  return { ...record, sync_status: SyncStatus.Kept, sync_error_msg: contradiction.sync_error_msg }
}
