import { watch } from 'vue'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** Under a preloader, until it holds or the user stops waiting. */
export async function esperarA(condicion: () => boolean) {
  if (condicion()) return
  const fin: (() => void)[] = []
  await new Promise<void>(seguir =>
    fin.push(
      watch(condicion, () => seguir()),
      openPreloader(t('production.assignBoxesPallet.waitingForReadings'), () => seguir()),
    ),
  )
  for (const terminar of fin) terminar()
}
