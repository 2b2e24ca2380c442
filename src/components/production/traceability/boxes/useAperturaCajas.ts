/*
 * Decides whether box reading can start at a palletizing point and gathers what it needs.
 * `preparar` checks the point, reads its current pallet and, where worker productivity is
 * recorded, the number of labels for the container. The number goes into the shared
 * `etiquetasPorCaja` ref, while the point and pallet are returned.
 */
import { TipoFinPaletPuntoPaletizado } from '@tillora/common/traceability/enumeradosTA'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import { ref } from 'vue'
import { toastConnectionFailed, useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callObtenerNumeroEtiquetasTrabajadorXEnvase } from '@/js/services/traceability/procedimientos/cajas'
import { fetchPaleEnCurso } from '../fetchPaleEnCurso'

/**
 * Any one of the three settings is enough for a point to read boxes.
 */
const leeCajas = (punto: PuntoPaletizado) =>
  punto.PermiteRegistroProductividadTrabajadores ||
  punto.UtilizarUIC ||
  punto.TipoFinPalet === TipoFinPaletPuntoPaletizado.ManualLecturaBultoABulto

/** What must be known before boxes are read at a point: its pallet, and the labels that a box takes. */
export function useAperturaCajas() {
  const { operation } = useErpCall()
  const etiquetasPorCaja = ref(0)
  const carga = () => ({ preloader: t('production.palletizing.info.loadingPalletBoxes'), cancellable: true })

  async function leerEtiquetasPorCaja(erp: ErpSteps, idEnvase: number) {
    const filas = await erp.read(() => callObtenerNumeroEtiquetasTrabajadorXEnvase(idEnvase), {
      ...carga(),
      tellFailure: toastConnectionFailed,
    })
    // A missing row or a value that is not a number becomes 0: no row gives Number(undefined),
    // which is NaN, and then 0.
    if (filas) etiquetasPorCaja.value = Number(filas[0]?.Valor) || 0
  }

  /** Undefined, and the user has been told, when the popup is not to open. */
  async function preparar(punto: PuntoPaletizado | null, haySeleccion: boolean, idEnvase?: number) {
    // `void` discards what the toast call returns, so the caller gets undefined.
    if (!punto)
      return void BkNotification.Toast(t('production.palletizing.info.needToSelectLineAndPalletizingPoint'))
    if (!leeCajas(punto)) return void BkNotification.Toast(t('ElPPNoPermiteRegProdTrab'))

    return operation(async erp => {
      const pale = await erp.read(() => fetchPaleEnCurso(punto.Id), carga())
      // Undefined and null differ here: undefined ends the preparation, while null goes on to the
      // next check as a point without a pallet.
      if (pale === undefined || erp.isCancelled()) return
      // Without a pallet the popup can still open, provided that something is selected.
      if (!pale && !haySeleccion) return void BkNotification.Toast(t('FuncionalidadNoDisponible'))
      if (punto.PermiteRegistroProductividadTrabajadores && idEnvase)
        await leerEtiquetasPorCaja(erp, idEnvase)
      // Checked again because the user can cancel during the second read. A null pallet is handed
      // on as undefined.
      return erp.isCancelled() ? undefined : { punto, pale: pale ?? undefined }
    })
  }

  return { etiquetasPorCaja, preparar }
}
