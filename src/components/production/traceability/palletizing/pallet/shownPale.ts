import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import { readPaleEnCurso, whyNotEnCurso } from '@/components/production/traceability/readPaleEnCurso'
import type { ErpSteps, ReadOptions } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import type { PaleEnCurso } from '../work'

/** Whether the pallet that was on show is the one in progress. If not, the user is told, and `reload` shows what is. */
export function isStillShown({ id }: PaleEnCurso, enCurso: PaleConfeccionado | null, reload: () => unknown) {
  const reason = whyNotEnCurso(id, enCurso)
  if (!reason) return true
  // Whoever taps again without reading would finish the next one half full.
  if (enCurso) BkNotification.Alert(reason, t('common.alert'))
  else BkNotification.Failure(reason)
  void reload()
  return false
}

/** The same with a read of its own, for right before a write. */
export async function requireShownPale(
  erp: ErpSteps,
  pale: PaleEnCurso,
  options: ReadOptions,
  reload: () => unknown,
) {
  if (!pale.id) return true
  const enCurso = await readPaleEnCurso(erp, pale.punto.Id, options)
  return enCurso !== undefined && isStillShown(pale, enCurso, reload)
}
