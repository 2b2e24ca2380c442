import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callLineWorkersToDate } from '@/js/services/production/lines'
import { nowText } from '../clocking/marcaje'
import { isStillSo, type LineEntry } from './lineEntries'

interface Options {
  linea: LineaProduccion | null
  preloader: string
  reload: () => unknown
}

/**
 * Who has clocked at a terminal since the list was read would begin what is to end, or end what is to begin. They
 * are named and lose their tick, and nothing is to be sent.
 */
export async function areStillSo(
  steps: ErpSteps,
  sentFor: LineEntry[],
  { linea, preloader, reload }: Options,
) {
  const now = linea && (await steps.read(() => callLineWorkersToDate(linea.Id, nowText()), { preloader }))
  if (!now) return false
  const changed = sentFor.filter(entry => !isStillSo(entry, now))
  if (!changed.length) return true
  for (const entry of changed) entry.checked = false
  const names = changed.map(({ Trabajador }) => Trabajador.Sujeto.NombreCompleto).join(', ')
  BkNotification.Failure(t('presence.line.changedMeanwhile', { names }), 6000)
  await reload()
  return false
}
