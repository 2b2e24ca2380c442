import { toastConnectionFailed, type ErpSteps } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callObtenerArticulosElaboradosXNumeroSerie } from '@/js/services/traceability/cajas'

/** The ERP takes a box off whatever pallet has it: another tablet may have put it on its own since. */
export async function isStillOnPale(steps: ErpSteps, idPale: number, codigo: string) {
  async function read() {
    const cajas = await steps.readAction(() => callObtenerArticulosElaboradosXNumeroSerie(idPale), {
      preloader: false,
      tellFailure: toastConnectionFailed,
    })
    return cajas === null ? [] : cajas
  }
  const now = await steps.onNow({
    read,
    objection: cajas =>
      !cajas.some(({ CodigoBarras }) => CodigoBarras === codigo) &&
      t('production.assignBoxesPallet.notOnPallet'),
  })
  return !!now
}
