import type { ArticuloElaborado } from '@tillora/common/traceability/caja'
import { toastConnectionFailed, type ErpSteps } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callObtenerArticulosElaboradosXNumeroSerie } from '@/js/services/traceability/cajas'
import { findCaja } from './knownCaja'

/** The boxes of a pallet. Undefined when they do not come. */
export async function readCajas({ readAction }: Pick<ErpSteps, 'readAction'>, idPale: number) {
  const listed = await readAction(() => callObtenerArticulosElaboradosXNumeroSerie(idPale), {
    preloader: false,
    tellFailure: toastConnectionFailed,
    mayBeNone: true,
  })
  return listed === null ? [] : listed
}

/**
 * The ERP takes a box off whatever pallet has it: another tablet may have put it on its own since. Gives the box as it is
 * listed.
 */
export async function findOnPale(steps: ErpSteps, idPale: number, caja: ArticuloElaborado) {
  const cajas = await steps.onNow({
    read: () => readCajas(steps, idPale),
    objection: listed => !findCaja(listed, caja) && t('production.assignBoxesPallet.notOnPallet'),
  })
  return cajas && findCaja(cajas, caja)
}
