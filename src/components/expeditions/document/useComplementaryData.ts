import { ref, shallowRef } from 'vue'
import type { WrappedDato } from '@/components/common/supplementaryData/useSupplementaryData'
import type { ErpCall, ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callSaveComplementaryDataForExpedition } from '@/js/services/expeditions/documents'
import { noReload, toasted } from '../erpFailure'

export function useComplementaryData(erp: ErpCall, idOrdenCarga: number) {
  const isOpen = ref(false)
  const marksMissing = ref(false)
  /** Null until the form has loaded them. */
  const datos = shallowRef<WrappedDato[] | null>(null)
  /** The form then reports none, though some may be required. */
  const haveFailed = ref(false)
  /** The form loads only when it is created. */
  const formKey = ref(Symbol())

  function reload() {
    datos.value = null
    haveFailed.value = false
    formKey.value = Symbol()
  }

  /** Whether all are saved. A required one that is missing opens the form instead. */
  async function save(steps: ErpSteps) {
    const all = (datos.value ?? []).map(dato => ({ ...dato, Valor: dato.Valor.Valor }))
    if (all.some(({ Requerido, Valor }) => Requerido && Valor == null)) {
      BkNotification.Failure(t('warehouse.info.completeAllRequiredFields'))
      isOpen.value = marksMissing.value = true
      return false
    }
    const saves = all
      .filter(({ Valor }) => Valor != null)
      .map(({ Id, Nombre, Codigo, Valor }) =>
        steps.write(
          () => callSaveComplementaryDataForExpedition([{ Id, Nombre, Codigo, Valor }], idOrdenCarga),
          {
            ...toasted,
            ...noReload,
            preloader: t('common.saving'),
          },
        ),
      )
    return (await Promise.all(saves)).every(Boolean)
  }

  async function accept() {
    if (await erp.operation(save)) isOpen.value = false
  }

  return { isOpen, marksMissing, datos, haveFailed, formKey, reload, save, accept }
}
