import { findRecord } from '@tillora/common/entidad'
import type { OrdenCarga } from '@tillora/common/sales/expedicion'
import type { ValorComplementario } from '@tillora/common/traceability/datosEntidad'
import { ref, shallowRef } from 'vue'
import type { WrappedDato } from '@/components/common/supplementaryData/useSupplementaryData'
import { toastRefusal, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callSaveComplementaryDataForExpedition } from '@/js/services/expeditions/documents'
import { callObtenerDatosComplementariosEntidadSeleccionada } from '@/js/services/traceability/datosEntidad'
import { byToastWithReason, numberOf } from '../ordenCarga'

export function useComplementaryData(erp: ErpCall, orden: OrdenCarga) {
  const idOrdenCarga = orden.Id
  const isOpen = ref(false)
  const marksMissing = ref(false)
  /** Null until the form has loaded them. */
  const datos = shallowRef<WrappedDato[] | null>(null)
  /** The values that nobody has changed here since they were loaded or saved. */
  const settled = new Map<number, ValorComplementario>()
  /** The form then reports none, though some may be required. */
  const haveFailed = ref(false)
  /** The form loads only when it is created. */
  const formKey = ref(Symbol())

  function reload() {
    datos.value = null
    haveFailed.value = false
    formKey.value = Symbol()
  }

  function settle(reported: WrappedDato[]) {
    for (const { Id, Valor } of reported) settled.set(Id, Valor.Valor)
  }

  function take(reported: WrappedDato[]) {
    if (!datos.value) settle(reported)
    datos.value = reported
  }

  /** Gives what was sent, once all are saved. A required one that is missing opens the form instead. */
  async function save(steps: ErpSteps) {
    const entered = datos.value ?? []
    if (!entered.length) return []
    // Another tablet may have changed what nobody has touched here.
    const stored = await steps.readAction(
      () => callObtenerDatosComplementariosEntidadSeleccionada(idOrdenCarga, 'OrdenCarga'),
      { onRefused: toastRefusal, preloader: t('common.saving') }, // Without a reply the whole was not sent.
    )
    if (stored === undefined) return false
    const all = entered.map(dato => {
      const { Valor } = dato.Valor
      const now = findRecord(stored ?? [], dato)
      const isUntouched = Valor === settled.get(dato.Id)
      return { ...dato, Valor: now && isUntouched ? now.Valor : Valor, isStored: now?.Valor != null }
    })
    if (all.some(({ Requerido, Valor }) => Requerido && Valor == null)) {
      BkNotification.Failure(t('warehouse.info.completeAllRequiredFields'))
      isOpen.value = marksMissing.value = true
      return false
    }
    const sent = all.filter(({ Valor, isStored }) => Valor != null || isStored)
    const saves = sent.map(({ Id, Nombre, Codigo, Valor }) =>
      steps.write(
        () => callSaveComplementaryDataForExpedition([{ Id, Nombre, Codigo, Valor }], idOrdenCarga),
        {
          ...byToastWithReason(),
          what: Nombre,
          preloader: t('common.saving'),
        },
      ),
    )
    const areSaved = (await Promise.all(saves)).every(Boolean)
    if (areSaved) settle(entered)
    return areSaved && sent
  }

  async function accept() {
    const what = `${t('common.complementaryData')} ${numberOf(orden)}`
    const sent = await erp.operation(save, { what })
    if (!sent) return
    isOpen.value = false
    if (sent.length) BkNotification.Toast(t('commercialization.info.complementaryDataSaved'))
  }

  return { isOpen, marksMissing, datos, haveFailed, formKey, take, reload, save, accept }
}
