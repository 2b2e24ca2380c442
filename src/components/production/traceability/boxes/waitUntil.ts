import { watch } from 'vue'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** Under a preloader, until it holds or the user stops waiting. */
export async function waitUntil(condition: () => boolean) {
  if (condition()) return
  const stops: (() => void)[] = []
  await new Promise<void>(resolve =>
    stops.push(
      watch(condition, () => resolve()),
      openPreloader(t('production.assignBoxesPallet.waitingForReadings'), () => resolve(), {
        makesWay: true,
      }),
    ),
  )
  for (const stop of stops) stop()
}
