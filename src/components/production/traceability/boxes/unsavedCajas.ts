import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

/**
 * A pallet is finished without the boxes that only this device has, and their workers are not paid, only by the user's
 * word. While the latest pallets have not been loaded the pallet is not known, and any boxes may be its own. A finish
 * by the last box does not ask, and leaves them: they can still be saved.
 */
export async function mayFinishPale(idPale?: number) {
  const count = (useTraceabilityStore().cajasSinGuardar ?? [])
    .filter(({ IdPale }) => !idPale || IdPale === idPale)
    .reduce((sum, { Cajas }) => sum + Cajas.length, 0)
  return (
    !count ||
    confirm({
      title: t('production.assignBoxesPallet.unsaved.waiting', { count }),
      text: t('production.assignBoxesPallet.unsaved.finish'),
      ok: t('production.assignBoxesPallet.unsaved.finishAnyway'),
      danger: true,
    })
  )
}

/** Once the pallet has been finished without them. */
export function dropUnsavedCajas(idPale: number) {
  const store = useTraceabilityStore()
  store.cajasSinGuardar = (store.cajasSinGuardar ?? []).filter(({ IdPale }) => IdPale !== idPale)
}
