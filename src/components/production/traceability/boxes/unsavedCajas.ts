import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

interface Pale {
  /** Unknown while the latest pallets have not been loaded: then any boxes may be its own. */
  id?: number
}

/** Boxes that only this device has, as after a restart in the middle of a reading. */
export const countUnsavedCajas = ({ id }: Pale) =>
  (useTraceabilityStore().cajasSinGuardar ?? [])
    .filter(({ IdPale }) => !id || IdPale === id)
    .reduce((sum, { Cajas }) => sum + Cajas.length, 0)

/** A pallet is finished without them, and their workers are not paid, only by the user's word. */
export async function mayFinishPale(pale: Pale) {
  const count = countUnsavedCajas(pale)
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
