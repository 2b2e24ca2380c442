import type { FinSinConfirmar } from '@tillora/common/traceability/multipunto'
import { askIfDone } from '@/js/common/erp/unconfirmed'
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'
import type { Station } from './ledger/ledger'
import { totalsOf } from './ledger/mercancia'

/** Only the operator can tell whether the pallet came out, and whether the goods added since are on it. */
export function askAboutFinish({ totals }: Station, finish: FinSinConfirmar) {
  const { envases, kilos } = totalsOf(finish.Mercancia)
  const sendAll = t('production.multipoint.unconfirmed.sendAll', { envases: totals.envases })
  return askIfDone(
    t('production.multipoint.unconfirmed.title'),
    t('production.multipoint.unconfirmed.text', { envases, kilos: formatNumber(kilos) }),
    totals.envases > envases ? sendAll : undefined,
  )
}
