import type { LineaExpedicion } from '@tillora/common/sales/expedicion'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { holdsPale, linesWithout } from './draft'

/** Pallets that were read into lines while these were being saved are not on the order. */
export function tellReadLate(lineas: LineaExpedicion[], saved: LineaExpedicion[]) {
  const left = linesWithout(lineas, saved)
  const pallets = lineas
    .filter(linea => !left.includes(linea))
    .flatMap(({ Desglose }) => Desglose)
    .flatMap(({ UnidadContenedora: pale }) =>
      pale && !saved.some(linea => holdsPale(linea, pale)) ? pale.NumeroSerie : [],
    )
    .join(', ')
  if (pallets)
    BkNotification.Alert(t('commercialization.info.palletsReadLate', { pallets }), t('common.warning'))
}
