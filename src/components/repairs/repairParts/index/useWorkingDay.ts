/*
 * Registers the ticks of the worker in the store and finishes that worker's day. Whether the day
 * can be finished is asked of the ERP, again whenever the store's list of parts is replaced, and
 * the same check is handed to a tick as its onDone. Nothing is sent without a worker, and
 * finishing also needs a chosen first day that passes isAtWorkOn and the user's consent.
 */
import type { PuestoTrabajo } from '@tillora/common/reparaciones'
import { ref, watch } from 'vue'
import { byToast, newEntry, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callCheckWorkerDayCompletion,
  callFinishLatestTickAction,
  callRegisterTickAction,
} from '@/js/services/repairs/work'
import { useRepairPartsStore } from '@/js/stores/repairParts'
import { joinNames } from '@/js/utils/joinNames'
import { isAtWorkOn } from '@/js/utils/workingDay'

/** The technician's ticks, and the end of the day. */
export function useWorkingDay() {
  const store = useRepairPartsStore()
  const canFinishDay = ref(false)
  const erp: ErpCall = useErpCall({
    subject: () => store.worker && `trabajador:${store.worker.Id}`,
    reload: checkWorkerDayCompletion,
  })

  async function checkWorkerDayCompletion() {
    const { worker } = store
    if (!worker) return
    const reply = await erp.read(() => callCheckWorkerDayCompletion(worker.Id), {
      background: true,
      latest: 'day',
    })
    // Without a reply the last known answer stays.
    if (reply) canFinishDay.value = !!reply.Valor
  }

  async function registerTickAction(position: PuestoTrabajo) {
    const { worker } = store
    if (!worker) return
    // The ids come from the argument, so the request goes by what it is handed and not by the
    // worker the store holds at that moment.
    const register = (sent: { worker: number; position: number }) =>
      callRegisterTickAction(sent.worker, sent.position)
    const done = await erp.writeAction(register, {
      preloader: t('repairs.day.ticking'),
      ...byToast(t('repairs.day.tickFailed')),
      counts: {
        as: 'tickaje',
        what: t('repairs.day.tickAt', { position: position.Descripcion }),
        sent: { worker: worker.Id, position: position.Id },
        entries: [newEntry()],
        onDone: checkWorkerDayCompletion,
      },
    })
    if (done) BkNotification.Toast(joinNames(t('repairs.day.ticked'), position.Descripcion))
  }

  async function confirmFinishDay() {
    // Read before the question, so a change in the store while it is open can't change whose day
    // gets finished.
    const { worker, selectedDate } = store
    if (!selectedDate || !isAtWorkOn(selectedDate.Init))
      return BkNotification.Failure(t('repairs.day.notToday'))
    if (!worker) return

    const options = { preloader: t('repairs.day.finishing'), ...byToast(t('repairs.day.finishFailed')) }
    const question = { title: t('repairs.goOn'), text: t('repairs.day.question') }
    const done = await erp.operation(
      async steps =>
        (await steps.ask(() => confirm(question))) &&
        steps.writeAction(() => callFinishLatestTickAction(worker.Id), options),
      { what: t('repairs.day.finish') },
    )
    if (!done) return
    // Nothing here replaces the list, which is what the watch below waits for, so the flag is
    // cleared by hand.
    canFinishDay.value = false
    BkNotification.Toast(t('repairs.day.finished'))
  }

  // The list loads again after all that begins or ends work, here or on a part's page.
  watch(() => store.workParts, checkWorkerDayCompletion)

  return { canFinishDay, registerTickAction, confirmFinishDay }
}
