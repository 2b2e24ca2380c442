import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** For what is loaded behind the home page. Several loads that fail for one reason give one toast. */
export const tellIncompleteConfiguration = () =>
  BkNotification.Failure(t('login.info.configurationIncomplete'), 6000)
