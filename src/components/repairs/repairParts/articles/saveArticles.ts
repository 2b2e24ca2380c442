import type { ExistenciaReparacion, NuevaEntrada } from '@tillora/common/reparaciones'
import { articuloKind } from '@/components/common/search/sharedKinds'
import type { SearchKind } from '@/components/common/search/searchKind'
import type { ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callSaveArticles } from '@/js/services/repairs/articles'
import { quantityText } from '../partTexts'
import { reasonOr, subjectOf } from '../repairCalls'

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

interface Save {
  workPartId: number
  real: { Id?: number; DatosEntrada: NuevaEntrada[] }
  preloader: string
  done: string
  failed: string
  /** With the keys of what the ERP has: these lines, or those of an earlier save that got no reply. */
  onSaved: (keys: string[]) => unknown
}

export async function saveArticles(
  erp: ErpCall,
  { workPartId, real, preloader, done, failed, onSaved }: Save,
) {
  const sent = real.DatosEntrada.map(entrada => keyOf(entrada, entrada.Observaciones))
  const what = real.DatosEntrada.map(
    ({ Cantidad, Articulo }) => `${quantityText(Cantidad)} × ${Articulo.Nombre}`,
  ).join('\n')
  const accepted = await erp.writeAction(
    () => callSaveArticles({ ParteProduccion: { Id: workPartId, ParteProduccionReal: real } }),
    {
      subject: subjectOf(workPartId),
      preloader,
      ...reasonOr(failed),
      askBeforeRepeat: { key: `consumos:${workPartId}`, what, sent, onAlreadyDone: onSaved },
    },
  )
  if (!accepted) return
  BkNotification.Toast(done)
  onSaved(sent)
}
