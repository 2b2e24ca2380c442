/*
 * Shows a part's report and finishes the part in the ERP. The user first says whether it is
 * valued, then confirms, and only then is anything written; the reply decides whether the way
 * leads just to the list or on to the signing of the delivery note. The same look at the part's
 * details serves as reload and as the check on the write, and it leaves for the list once the part
 * proves to be finished. Neither way moves the user when this page is no longer the active one.
 */
import { onMounted, shallowRef } from 'vue'
import { byToast, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { SignTypes } from '@/js/enums/externalRepairParts'
import { t } from '@/js/i18n'
import { callFinishPart, callGetRepairsReport } from '@/js/services/repairs/closing'
import { isDateNull } from '@/js/utils/date'
import { askEither } from '../askEither'
import { fetchWorkPartDetails } from '../details/fetchWorkPartDetails'
import { hasState } from '../partStates'
import { workText } from '../partTexts'
import { reasonOr, subjectOf } from '../repairCalls'
import { numberOf, REPAIR_PARTS_PATH, useRepairParts } from '../useRepairParts'
import { readReport } from './reports'

const askIfValued = () =>
  askEither(
    t('repairSign.finish.valuationTitle'),
    t('repairSign.finish.valuationText'),
    t('repairSign.finish.valued'),
    t('repairSign.finish.notValued'),
  )

/** A part's last step. Once it is finished no way leads back here, or it would get a second delivery note. */
export function useFinishPart(workPartId: number) {
  const { stack, isActive } = usePage()
  const { navigateToSignPage } = useRepairParts()
  const erp: ErpCall = useErpCall({ subject: subjectOf(workPartId), reload: leaveIfFinished })
  // Undefined while the report loads, null when none came.
  const pdf = shallowRef<ArrayBuffer | null>()

  async function returnToList(mustSign = false) {
    if (!isActive.value) return
    // The list comes first and the sign page opens on top of it, so that this page is not left
    // underneath.
    await stack.returnTo(REPAIR_PARTS_PATH)
    if (mustSign) await navigateToSignPage(workPartId, SignTypes.DELIVERY_NOTE, false)
  }

  // Gives true for a part that is finished and undefined for everything else, also when the
  // details could not be read. It never gives false.
  async function leaveIfFinished() {
    const part = await fetchWorkPartDetails(erp, workPartId, { background: true })
    if (!part) return
    const isFinished = !isDateNull(part.FechaFinalizacionOrden) || hasState(part, 'finished')
    if (isFinished && isActive.value) {
      // The reply that asks for the customer's signature may be the one that got lost.
      BkNotification.Toast(t('repairSign.finish.alreadyFinished'), 5000)
      await returnToList()
    }
    // An order with other open parts has no end date, and the finished state may not be configured.
    return isFinished || undefined
  }

  async function loadReport() {
    const options = {
      preloader: t('repairSign.finish.printing'),
      ...reasonOr(t('repairSign.finish.printFailed')),
    }
    pdf.value = undefined
    pdf.value = (await readReport(erp, () => callGetRepairsReport(workPartId), options))?.pdf ?? null
  }

  function finish() {
    const what = workText(numberOf(workPartId), t('repairSign.finish.action'))
    return erp.operation(
      async steps => {
        const isValued = await steps.ask(askIfValued)
        // False is an answer as well, "not valued", and goes on to the ERP. A plain test for a
        // falsy value would end the finish there.
        if (isValued === undefined) return
        const question = { title: t('repairs.goOn'), text: t('repairSign.finish.question') }
        if (!(await steps.ask(() => confirm(question)))) return
        return steps.writeAction(() => callFinishPart(workPartId, isValued), {
          preloader: t('repairSign.finish.finishing'),
          ...byToast(t('repairSign.finish.failed')),
        })
      },
      {
        counts: {
          as: 'albaran',
          what,
          sent: null,
          // A reply without RequiereFirmaCliente, or no reply at all, leads to the list alone.
          onDone: (_, reply) => returnToList(!!reply?.RequiereFirmaCliente),
          look: leaveIfFinished,
        },
      },
    )
  }

  onMounted(loadReport)

  return { pdf, loadReport, finish }
}
