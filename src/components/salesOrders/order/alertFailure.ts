import { failureText } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'

/** For `tellFailure`. */
export const alertFailure = (title: string) => (error: unknown) =>
  void BkNotification.Alert(failureText(error), title)
