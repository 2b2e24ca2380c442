/*
 * Runs the actions that concern a whole loading order. Finishing, reopening and deleting each run
 * as one ERP operation that reads the order again before writing, so that they act on its present
 * state. Afterwards they look at the shared order as well as, or instead of, the operation's
 * result, since a reload may have settled what the reply did not. Printing goes its own way and
 * reads nothing first.
 */
import { EstadoOrdenCarga } from '@tillora/common/sales/expedicion'
import { ref } from 'vue'
import { byAlert, byToast, type ErpSteps } from '@/composables/useErpCall'
import { PATIENCE_MS } from '@/js/common/erp/attempt'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callImprimirOrdenCarga } from '@/js/services/expeditions/documents'
import { callChangeEspeditionState, callDeleteExpedition } from '@/js/services/expeditions/loadingOrders'
import { callAlbaranesVentaXNumerosSerie } from '@/js/services/expeditions/procedures'
import { joinNames } from '@/js/utils/joinNames'
import { sleep } from '@/js/utils/sleep'
import { ALBARANES_PATH, LIST_PATH } from '../expeditionKind'
import {
  byToastWithReason,
  fetchOrden,
  isFinalizada,
  numberOf,
  ordenNow,
  totalPales,
  stateOf,
} from '../ordenCarga'
import type { OrdenCargaState } from './useOrdenCarga'

/**
 * Finishing, reopening, printing and deleting. After a lost reply the order is loaded again, and what it shows
 * then counts as the answer.
 */
export function useDocumentActions(
  { handed, kind: { text }, erp, orden }: OrdenCargaState,
  /** Whether all that was entered on the page is saved. */
  saveEntered: (steps: ErpSteps) => Promise<boolean>,
) {
  const { stack, isActive } = usePage()
  const disablePrint = ref(false)
  const order = numberOf(handed)

  // Does nothing once the user has left the page, so a late reply can't pull them back to the
  // list.
  const toFreshList = () => isActive.value && stack.returnTo(LIST_PATH, { reload: true })

  async function finish() {
    // Kept from before the operation, because the delivery notes are opened with it at the end.
    const shown = orden.value
    if (!shown) return
    await erp.operation(
      async steps => {
        // What was entered must be saved before the state changes; if that fails, the order stays
        // unfinished.
        if (!(await saveEntered(steps))) return
        const now = await ordenNow(steps, handed)
        if (!now) return
        // Shows the fresh order even if the user then declines, so the page agrees with the counts
        // in the question.
        orden.value = now
        if (isFinalizada(now)) return // By somebody else: its delivery notes open all the same.
        const question = {
          title: t('commercialization.finishExpedition.title'),
          // The counts stand in groups that may be closed.
          text: t('commercialization.finishExpedition.text', {
            order,
            loaded: totalPales(now, 'CantidadTotalCargada'),
            planned: totalPales(now, 'CantidadTotalPales'),
          }),
          ok: t('commercialization.finishExpedition.confirm'),
        }
        if (!(await steps.ask(() => confirm(question)))) return
        const done = await steps.writeAction(
          () => callChangeEspeditionState(now, EstadoOrdenCarga.Finalizada, false),
          { ...byToastWithReason(), preloader: t('commercialization.finishExpedition.preloaderText') },
        )
        // A new object, because orden is a shallowRef and would not notice a change inside it. The
        // page shows the order as finished without another load.
        if (done) orden.value = { ...now, EstadoOrdenCarga: EstadoOrdenCarga.Finalizada }
      },
      { what: `${t('commercialization.common.finishExpedition')} ${order}` },
    )
    // Judged by the order and not by the operation's result, so it also covers an order that
    // somebody else finished or that a reload shows as finished.
    if (isFinalizada(orden.value) && isActive.value) await stack.open(ALBARANES_PATH, { expedition: shown })
  }

  async function reopen() {
    const isSure = await confirm({
      title: joinNames(text('commercialization.changeExpeditionStatus.title'), order),
      text: text('commercialization.changeExpeditionStatus.text'),
      onSheet: true,
    })
    if (!isSure) return
    const done = await erp.operation(
      async steps => {
        const preloader = t('commercialization.changeExpeditionStatus.preloaderText')
        const now = await ordenNow(steps, handed)
        if (!now) return
        // Collects the ids of the pallets on all lines. Entries without a pallet add nothing:
        // pallets 7 and 9 with an empty entry between them give [7, 9]. An order without lines
        // gives an empty list.
        const idsPales = (now.Lineas ?? []).flatMap(({ Desglose }) =>
          Desglose.flatMap(({ UnidadContenedora }) => UnidadContenedora?.Id ?? []),
        )
        const albaranes = await steps.read(() => callAlbaranesVentaXNumerosSerie(idsPales), {
          preloader,
          tellFailure: () =>
            BkNotification.Failure(text('commercialization.info.somePalletsCouldNotBeValidated')),
        })
        // An empty list is truthy and passes, so this stops only when the read gave no list.
        if (!albaranes) return
        // A single delivery note for one of these pallets is enough to keep the order finished.
        if (albaranes.length)
          return BkNotification.Failure(t('commercialization.changeExpeditionStatus.validationError'))
        return steps.writeAction(() => callChangeEspeditionState(now, EstadoOrdenCarga.EnProceso, true), {
          ...byToastWithReason(),
          preloader,
        })
      },
      { what: `${t('commercialization.common.changeStatus')} ${order}` },
    )
    // Without a positive result the list still opens if the order on the page is no longer
    // finished, as after a reload that followed a lost reply.
    if (done || !isFinalizada(orden.value)) await toFreshList()
  }

  // The button is blocked until the printer answers, or for PATIENCE_MS at most. The success
  // message still waits for the real answer, however late.
  async function print() {
    disablePrint.value = true
    const printing = erp.print(() => callImprimirOrdenCarga(handed.Id), {
      ...byToast(text('common.labelCannotBePrinted')),
      what: `${t('commercialization.common.printOrder')} ${order}`,
    })
    await Promise.race([printing, sleep(PATIENCE_MS)]) // A printer may never answer.
    disablePrint.value = false
    // Waits for the same promise again, which gives its result without printing twice.
    if (await printing) BkNotification.Toast(text('common.successfulPrinting'))
  }

  async function remove() {
    const shown = orden.value
    if (!shown) return
    const isSure = await confirm({
      title: joinNames(text('commercialization.deleteLoadingOrderConfirmation.title'), order),
      text: text('commercialization.deleteLoadingOrderConfirmation.text'),
      danger: true,
    })
    if (!isSure) return
    const done = await erp.operation(
      async steps => {
        // Hands over the order as the page showed it when the user confirmed, with stateOf as the
        // measure for comparing it with the one read now.
        const now = await steps.onNow({
          read: () => steps.read(() => fetchOrden(handed)),
          shown,
          judgedBy: stateOf,
        })
        if (!now) return
        return steps.write(() => callDeleteExpedition(now), {
          ...byAlert(text('common.warning')),
          preloader: text('commercialization.deleteLoadingOrderConfirmation.preloaderText'),
        })
      },
      { what: `${t('commercialization.common.deleteOrder')} ${order}` },
    )
    // Null means that the order is gone, which is what deleting was for. Undefined only means that
    // it was never loaded, and does not count.
    if (done || orden.value === null) await toFreshList()
  }

  return { finish, reopen, print, disablePrint, remove, toFreshList }
}
