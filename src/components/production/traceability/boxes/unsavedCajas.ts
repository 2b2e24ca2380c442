import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

/**
 * Boxes that only this device has, as after a restart in the middle of a reading. While the latest pallets have not
 * been loaded the pallet is not known, and any boxes may be its own.
 */
export const countUnsavedCajas = (idPale?: number) =>
  (useTraceabilityStore().cajasSinGuardar ?? [])
    .filter(({ IdPale }) => !idPale || IdPale === idPale)
    .reduce((sum, { Cajas }) => sum + Cajas.length, 0)

/** A pallet is finished without them, and their workers are not paid, only by the user's word. */
export async function mayFinishPale(idPale?: number) {
  const count = countUnsavedCajas(idPale)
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
