import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'

/** Whether the user leaves the page without what was entered on it. */
export const confirmLeaving = (text = t('commercialization.notSaved.changes')) =>
  confirm({
    title: t('commercialization.notSaved.title'),
    text,
    ok: t('commercialization.notSaved.leave'),
    danger: true,
  })
