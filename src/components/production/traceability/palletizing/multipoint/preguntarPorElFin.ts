import type { FinSinConfirmar } from '@tillora/common/traceability/multipunto'
import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'
import type { Puesto } from './libro/libro'
import { totalesDe } from './libro/mercancia'

/** Only the operator can tell whether the pallet came out, and whether the goods added since are on it. */
export async function preguntarPorElFin({ totales }: Puesto, fin: FinSinConfirmar) {
  const { envases, kilos } = totalesDe(fin.Mercancia)
  const opciones = [
    { text: t('common.cancel') },
    { text: t('production.multipoint.unconfirmed.made'), eleccion: 'hecho' as const },
    { text: t('production.multipoint.unconfirmed.sendAgain'), eleccion: 'lo mismo' as const },
    ...(totales.envases > envases
      ? [
          {
            text: t('production.multipoint.unconfirmed.sendAll', { envases: totales.envases }),
            eleccion: 'todo' as const,
          },
        ]
      : []),
  ]
  const pulsado = await askDialog({
    title: t('production.multipoint.unconfirmed.title'),
    text: t('production.multipoint.unconfirmed.text', { envases, kilos: formatNumber(kilos) }),
    vertical: true,
    buttons: opciones,
  })
  return opciones[pulsado ?? 0]?.eleccion
}
