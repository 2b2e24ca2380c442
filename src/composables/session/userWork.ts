import { groupBy } from '@tillora/common/objects'
import { resetParams } from '@tillora/params'
import { resetLocalSettings } from '@tillora/settings'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { useResetStore } from '@/js/stores/domainStores'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { formatNumber } from '@/js/utils/number'

/** Packed goods and boxes that the ERP has not been told of: nobody else has them. */
function unsentWork() {
  const { coleccionMercanciaIncluidaEnPale: goods, cajasSinGuardar: boxes } = useTraceabilityStore()
  const byPunto = groupBy(goods ?? [], ({ PuntoDePaletizado }) => PuntoDePaletizado.Codigo)
  const count = (boxes ?? []).reduce((sum, { Cajas }) => sum + Cajas.length, 0)
  return [
    ...[...byPunto].map(([point, goods]) =>
      t('production.multipoint.unconfirmed.what', {
        point,
        envases: goods.reduce((sum, { CantidadEnvases }) => sum + CantidadEnvases, 0),
        kilos: formatNumber(goods.reduce((sum, { CantidadKilos }) => sum + CantidadKilos, 0)),
      }),
    ),
    ...(count ? [t('production.assignBoxesPallet.unsaved.waiting', { count })] : []),
  ]
}

/** `ok` is the button that takes the user's work off the device. It asks only when that would lose some. */
export function mayDropUserWork(ok?: string) {
  const unsent = unsentWork()
  return (
    !unsent.length ||
    confirm({
      title: t('sideMenu.unsent.title', { user: useAppConfigStore().userLoginData?.UserName }),
      text: [t('sideMenu.unsent.text'), ...unsent].join('\n'),
      ok,
      danger: true,
    })
  )
}

/** Gives the function that takes one user's work, selections and parameters off the device, in one tick. */
export async function loadUserWorkReset() {
  const resetStore = await useResetStore()
  return () => {
    resetStore.all()
    resetParams()
    resetLocalSettings()
  }
}
