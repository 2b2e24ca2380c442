import { t } from '@/js/i18n'

/** For `confirmLeaving`. */
export const notSaved = (text = t('commercialization.notSaved.changes')) => ({
  title: t('commercialization.notSaved.title'),
  text,
  ok: t('commercialization.notSaved.leave'),
})
