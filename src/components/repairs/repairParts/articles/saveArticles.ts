import type { ExistenciaReparacion, NuevaEntrada } from '@tillora/common/reparaciones'
import { articuloKind } from '@/components/common/search/sharedKinds'
import type { SearchKind } from '@/components/common/search/searchKind'
import type { ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callSaveArticles } from '@/js/services/repairs/articles'
import { roundTo } from '@/js/utils/number'
import { quantityText } from '../partTexts'
import { refusedWith, subjectOf } from '../repairCalls'

/** An article in a warehouse. Only its description tells one miscellaneous article from another. */
export const keyOf = ({ Almacen, Articulo }: Pick<NuevaEntrada, 'Almacen' | 'Articulo'>, description = '') =>
  `${Almacen.Id}/${Articulo.Id}/${description}`

export const startingQuantityOf = ({ Cantidad }: ExistenciaReparacion) => Math.min(Cantidad, 1)

export const stockKind = (source: (text: string) => Promise<ExistenciaReparacion[] | null>) =>
  ({
    ...articuloKind(),
    title: t('repairArticles.search'),
    source,
    shown: ['Articulo.Codigo', 'Articulo.Nombre'],
  }) satisfies SearchKind<ExistenciaReparacion>

/** What the ERP does not have yet of an amount that was entered; undefined when it has it all. */
export function amountLeft(key: string, amount: number | null, saved: NuevaEntrada[]) {
  const same = saved.find(entrada => keyOf(entrada, entrada.Observaciones) === key)
  if (!same) return amount
  const left = roundTo((amount ?? 0) - same.Cantidad, 6)
  return left > 0 ? left : undefined
}

interface Real {
  Id?: number
  DatosEntrada: NuevaEntrada[]
}

interface Save {
  workPartId: number
  real: Real
  preloader: string
  done: string
  failed: string
  /** With what the ERP has: these lines, or those of an earlier save that got no reply. */
  onSaved: (saved: NuevaEntrada[]) => unknown
}

export async function saveArticles(
  erp: ErpCall,
  { workPartId, real, preloader, done, failed, onSaved }: Save,
) {
  const what = real.DatosEntrada.map(
    ({ Cantidad, Articulo }) => `${quantityText(Cantidad)} × ${Articulo.Nombre}`,
  ).join('\n')
  const accepted = await erp.writeAction(
    (sent: Real) => callSaveArticles({ ParteProduccion: { Id: workPartId, ParteProduccionReal: sent } }),
    {
      subject: subjectOf(workPartId),
      preloader,
      ...refusedWith(failed, erp),
      counts: { as: 'consumos', what, sent: real, onDone: sent => onSaved(sent.DatosEntrada) },
    },
  )
  if (accepted) BkNotification.Toast(done)
}
