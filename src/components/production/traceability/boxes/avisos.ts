import type { Respuesta } from '@tillora/common/respuesta'
import { watch } from 'vue'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { notifyReadingError } from '@/js/utils/notifyReadingError'

/** The ERP's verdict may come several readings later, so it names its code. */
export const rechazarLectura = (motivo: string | null | undefined, codigo: string) =>
  notifyReadingError(`${motivo || t('common.refusedByServer')} : ${codigo}`)

/** For the call that saves a reading: the next one can be read meanwhile. */
export const opcionesDeLectura = (codigo: string) => ({
  preloader: false as const,
  onRefused: ({ Mensaje }: Respuesta) => rechazarLectura(Mensaje, codigo),
  tellFailure: () => rechazarLectura(t('common.checkYourConnection'), codigo),
})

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
