import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import { ref, shallowReactive } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** The points whose pallet the ERP is making. Not the page's state: it may be left and opened again meanwhile. */
export const finesEnCurso = shallowReactive(new Set<number>())

/** For the page that is open when the answer comes, which need not be the one that asked. */
export const palesHechos = ref(0)

export async function duranteElFin<Resultado>(punto: PuntoPaletizado, enviar: () => Promise<Resultado>) {
  finesEnCurso.add(punto.Id)
  return enviar().finally(() => finesEnCurso.delete(punto.Id))
}

/** Goods that are on their way can be neither sent again nor taken off. Without a point, it asks about all. */
export function esperaUnFin(punto?: PuntoPaletizado) {
  const espera = punto ? finesEnCurso.has(punto.Id) : finesEnCurso.size > 0
  if (espera) BkNotification.Toast(t('common.stillWaiting'))
  return espera
}
