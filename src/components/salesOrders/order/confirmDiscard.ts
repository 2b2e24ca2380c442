import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'

/** Whether the user leaves the order without what is not saved. */
export const confirmDiscard = () =>
  confirm({
    title: t('commercialization.info.changesNotSavedBack.title'),
    text: t('commercialization.info.changesNotSavedBack.text'),
    danger: true,
    onSheet: true,
  })
