import type { ExistenciaReparacion, NuevaEntrada } from '@tillora/common/reparaciones'
import { articuloKind } from '@/components/common/search/sharedKinds'
import type { SearchKind } from '@/components/common/search/searchKind'
import { byToast, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callSaveArticles } from '@/js/services/repairs/articles'
import { roundTo } from '@/js/utils/number'
import { quantityText, workText } from '../partTexts'
import { subjectOf } from '../repairCalls'
import { numberOf } from '../useRepairParts'

export const startingQuantityOf = ({ Cantidad }: ExistenciaReparacion) => Math.min(Cantidad, 1)

export const stockKind = (source: (text: string) => Promise<ExistenciaReparacion[] | null>) =>
  ({
    ...articuloKind(),
    title: t('repairArticles.search'),
    source,
    shown: ['Articulo.Codigo', 'Articulo.Nombre'],
  }) satisfies SearchKind<ExistenciaReparacion>

/** What the ERP does not have yet of an amount that was entered; undefined when it has it all. */
export function amountLeft(amount: number | null, { Cantidad }: NuevaEntrada) {
  const left = roundTo((amount ?? 0) - Cantidad, 6)
  return left > 0 ? left : undefined
}

interface Real {
  Id?: number
  DatosEntrada: NuevaEntrada[]
}

interface Save {
  workPartId: number
  real: Real
  /** The key of each line, given when that was entered. */
  entries: string[]
  preloader: string
  done: string
  failed: string
  /** With what the ERP has, by its keys: these lines, or those of an earlier save that got no reply. */
  onSaved: (saved: Map<string, NuevaEntrada>) => unknown
}

export async function saveArticles(
  erp: ErpCall,
  { workPartId, real, entries, preloader, done, failed, onSaved }: Save,
) {
  const what = real.DatosEntrada.map(({ Cantidad, Articulo, Observaciones }) =>
    [`${quantityText(Cantidad)} × ${Articulo.Nombre}`, Observaciones].filter(Boolean).join(', '),
  ).join('\n')
  const accepted = await erp.writeAction(
    ({ real }: { real: Real; entries: string[] }) =>
      callSaveArticles({ ParteProduccion: { Id: workPartId, ParteProduccionReal: real } }),
    {
      subject: subjectOf(workPartId),
      preloader,
      ...byToast(failed),
      counts: {
        as: 'consumos',
        what: workText(numberOf(workPartId), what),
        sent: { real, entries },
        entries,
        onDone: ({ real, entries }) =>
          onSaved(new Map(real.DatosEntrada.map((entrada, index) => [entries[index]!, entrada]))),
      },
    },
  )
  if (accepted) BkNotification.Toast(done)
}
