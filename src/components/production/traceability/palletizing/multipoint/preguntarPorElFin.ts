import type { FinSinConfirmar } from '@tillora/common/traceability/multipunto'
import { askIfDone } from '@/js/common/erp/unconfirmed'
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'
import type { Puesto } from './libro/libro'
import { totalesDe } from './libro/mercancia'

/** Only the operator can tell whether the pallet came out, and whether the goods added since are on it. */
export function preguntarPorElFin({ totales }: Puesto, fin: FinSinConfirmar) {
  const { envases, kilos } = totalesDe(fin.Mercancia)
  const sendAll = t('production.multipoint.unconfirmed.sendAll', { envases: totales.envases })
  return askIfDone(
    t('production.multipoint.unconfirmed.title'),
    t('production.multipoint.unconfirmed.text', { envases, kilos: formatNumber(kilos) }),
    totales.envases > envases ? sendAll : undefined,
  )
}
