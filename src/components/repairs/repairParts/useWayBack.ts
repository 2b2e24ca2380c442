import type { ErpCall } from '@/composables/useErpCall'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'

/** The way back from a page, which asks before it loses what the ERP does not have yet. */
export function useWayBack(erp: ErpCall, hasUnsaved: () => boolean) {
  const { leave } = usePage()
  const question = () => ({
    title: t('repairs.unsaved.title'),
    text: t('repairs.unsaved.text'),
    ok: t('repairs.unsaved.leave'),
    danger: true,
  })

  return async () => {
    // What is being sent is not lost, and its outcome is told wherever the user is.
    if (hasUnsaved() && !erp.busy.value && !(await confirm(question()))) return
    await leave()
  }
}
