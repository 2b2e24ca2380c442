import { computed, ref, watch } from 'vue'
import { BkNotification, openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { isWaiting } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'

/** Gives way while a question waits, since the source may be the one who asks. Gives the function that closes it. */
export function openSearchPreloader(text?: string, cancelledText?: string, onCancelled = () => {}) {
  const isCancelled = ref(false)
  const isShown = computed(() => !isCancelled.value && !isWaiting(({ kind }) => kind === 'question'))

  function cancel() {
    isCancelled.value = true
    BkNotification.Toast(cancelledText || t('common.searchCancelled'))
    onCancelled()
  }

  return watch(
    isShown,
    (shown, _, onCleanup) => shown && onCleanup(openPreloader(text || undefined, cancel)),
    { immediate: true },
  )
}
