import { EstadoOrdenCarga } from '@tillora/common/sales/expedicion'
import { ref } from 'vue'
import type { ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callImprimirOrdenCarga } from '@/js/services/expeditions/documents'
import { callChangeEspeditionState, callDeleteExpedition } from '@/js/services/expeditions/loadingOrders'
import { callAlbaranesVentaXNumerosSerie } from '@/js/services/expeditions/procedures'
import { alerted, toasted } from '../erpFailure'
import { ALBARANES_PATH, LIST_PATH } from '../expeditionKind'
import { isFinalizada, numberOf } from '../ordenCarga'
import type { OrdenCargaState } from './useOrdenCarga'

/**
 * Finishing, reopening, printing and deleting. After a lost reply the order is loaded again, and what it shows
 * then counts as the answer.
 */
export function useDocumentActions(
  { handed, kind: { text }, erp, orden }: OrdenCargaState,
  saveComplementaryData: (steps: ErpSteps) => Promise<boolean>,
) {
  const { stack, isActive } = usePage()
  const disablePrint = ref(false)

  const toFreshList = () => isActive.value && stack.returnTo(LIST_PATH, { reload: true })

  const finish = () =>
    erp.operation(async steps => {
      if (!(await saveComplementaryData(steps))) return
      const isSure = await confirm({
        title: t('commercialization.finishExpedition.title'),
        text: t('commercialization.finishExpedition.text', { order: numberOf(handed) }),
        ok: t('commercialization.finishExpedition.confirm'),
      })
      if (!isSure) return

      const unfinished = orden.value
      const done = await steps.writeAction(
        () => callChangeEspeditionState(handed, EstadoOrdenCarga.Finalizada, false),
        {
          ...toasted,
          preloader: t('commercialization.finishExpedition.preloaderText'),
        },
      )
      if (done && orden.value) orden.value = { ...orden.value, EstadoOrdenCarga: EstadoOrdenCarga.Finalizada }
      if (isFinalizada(orden.value) && isActive.value)
        await stack.open(ALBARANES_PATH, { expedition: unfinished })
    })

  const reopen = () =>
    erp.operation(async steps => {
      if (!orden.value) return
      const preloader = t('commercialization.changeExpeditionStatus.preloaderText')
      const idsPales = (orden.value.Lineas ?? []).flatMap(({ Desglose }) =>
        Desglose.flatMap(({ UnidadContenedora }) => UnidadContenedora?.Id ?? []),
      )
      const albaranes = await steps.read(() => callAlbaranesVentaXNumerosSerie(idsPales), {
        preloader,
        tellFailure: () =>
          BkNotification.Failure(text('commercialization.info.somePalletsCouldNotBeValidated')),
      })
      if (!albaranes) return
      if (albaranes.length)
        return BkNotification.Failure(t('commercialization.changeExpeditionStatus.validationError'), 3000)

      const done = await steps.writeAction(
        () => callChangeEspeditionState(handed, EstadoOrdenCarga.EnProceso, true),
        { ...toasted, preloader },
      )
      if (done || !isFinalizada(orden.value)) await toFreshList()
    })

  async function print() {
    const tellFailure = () => BkNotification.Failure(text('common.labelCannotBePrinted'))
    disablePrint.value = true
    const reply = await erp.readReply(() => callImprimirOrdenCarga(handed.Id), {
      preloader: false,
      tellFailure,
    })
    disablePrint.value = false
    if (reply?.Valor) BkNotification.Toast(text('common.successfulPrinting'))
    else if (reply) tellFailure()
  }

  const remove = () =>
    erp.operation(async steps => {
      const isSure = await confirm({
        title: text('commercialization.deleteLoadingOrderConfirmation.title'),
        text: text('commercialization.deleteLoadingOrderConfirmation.text'),
        danger: true,
      })
      if (!isSure) return
      const done = await steps.write(() => callDeleteExpedition(handed), {
        ...alerted(text('common.warning')),
        preloader: text('commercialization.deleteLoadingOrderConfirmation.preloaderText'),
      })
      if (done?.reply || orden.value === null) await toFreshList()
    })

  return { finish, reopen, print, disablePrint, remove, toFreshList }
}
