import { TipoFinPaletPuntoPaletizado } from '@tillora/common/traceability/enumeradosTA'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import { ref } from 'vue'
import { toastConnectionFailed, useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callObtenerNumeroEtiquetasTrabajadorXEnvase } from '@/js/services/traceability/procedimientos/cajas'
import { readPaleEnCurso } from '../readPaleEnCurso'

const readsCajas = (punto: PuntoPaletizado) =>
  punto.PermiteRegistroProductividadTrabajadores ||
  punto.UtilizarUIC ||
  punto.TipoFinPalet === TipoFinPaletPuntoPaletizado.ManualLecturaBultoABulto

/** What must be known before boxes are read at a point: its pallet, and the labels that a box takes. */
export function useCajasOpening() {
  const { operation } = useErpCall()
  const etiquetasPerCaja = ref(0)
  const waiting = () => ({
    preloader: t('production.palletizing.info.loadingPalletBoxes'),
    cancellable: true,
  })

  /**
   * By the first container for which the ERP has a number. False when cancelled or unanswered: with the wrong number of
   * labels a box would be read as one of them.
   */
  async function loadEtiquetasPerCaja(erp: ErpSteps, idsEnvase: number[]) {
    for (const id of idsEnvase) {
      const rows = await erp.read(() => callObtenerNumeroEtiquetasTrabajadorXEnvase(id), {
        ...waiting(),
        tellFailure: toastConnectionFailed,
      })
      if (!rows) return false
      etiquetasPerCaja.value = Number(rows[0]?.Valor) || 0
      if (etiquetasPerCaja.value) break
    }
    return true
  }

  /** Undefined, and the user has been told, when the popup is not to open. */
  async function prepare(punto: PuntoPaletizado | null, hasSelection: boolean, idsEnvase: number[]) {
    if (!punto)
      return void BkNotification.Failure(t('production.palletizing.info.needToSelectLineAndPalletizingPoint'))
    if (!readsCajas(punto)) return void BkNotification.Failure(t('ElPPNoPermiteRegProdTrab'))

    return operation(
      async erp => {
        const pale = await readPaleEnCurso(erp, punto.Id, waiting())
        if (pale === undefined) return
        if (!pale && !hasSelection) return void BkNotification.Failure(t('FuncionalidadNoDisponible'))
        const needsEtiquetas = punto.PermiteRegistroProductividadTrabajadores
        if (needsEtiquetas && !(await loadEtiquetasPerCaja(erp, idsEnvase))) return
        return { punto, pale: pale ?? undefined }
      },
      { what: null },
    )
  }

  return { etiquetasPerCaja, prepare }
}
