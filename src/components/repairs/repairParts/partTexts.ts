import type { Entidad } from '@tillora/common/entidad'
import type { WorkPartDetails, WorkPartItem } from '@tillora/common/reparaciones'
import { escapeMarkup } from '@/js/common/feedback/BKNotificationSupport'
import { formatDate, isDateNull, type DateValue } from '@/js/utils/date'
import { formatNumber } from '@/js/utils/number'

export const numberText = (serie?: string | null, numero?: number | null) => `${serie ?? ''}/${numero ?? ''}`

export const partNumber = (part: WorkPartItem | WorkPartDetails) =>
  'Numero' in part ? numberText(part.Serie, part.Numero) : numberText(part.SerieParte, part.NumeroParte)

/** What is done to a part, for every text about it: "R/5601 · Pausar trayecto". */
export const workText = (number: string, ...words: string[]) => [number, ...words].filter(Boolean).join(' · ')

export const dayText = (date?: DateValue | null) => (isDateNull(date) ? '' : formatDate(date, 'DD/MM/YYYY'))

/** One day where both are the same, or only one is known. */
export const daysText = (first?: DateValue | null, last?: DateValue | null, dash = ' — ') =>
  [...new Set([first, last].map(dayText))].filter(Boolean).join(dash)

/** As many decimals as the ERP has. */
export const quantityText = (quantity?: number | null) => formatNumber(quantity, 6)

export const articleText = ({ Codigo, Nombre }: Entidad) => `${Codigo}/${Nombre}`

/** For the text of a question. */
export const inBold = (text: string) => `<strong>${escapeMarkup(text)}</strong>`
