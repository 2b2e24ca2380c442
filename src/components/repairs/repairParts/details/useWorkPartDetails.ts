/*
 * Keeps the part of the details page in the store and values its hours. The part loads again
 * whenever the page is shown, and the page is left if none could be loaded. Valuing is one
 * operation: a fresh read, the questions and then the write. After it the part is reloaded and the
 * finish report opens.
 */
import type { WorkPartDetails } from '@tillora/common/reparaciones'
import { byToast, useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { onPageShown, usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callGenerateRealHoursConsumptions } from '@/js/services/repairs/closing'
import { useRepairPartsStore } from '@/js/stores/repairParts'
import { askEither } from '../askEither'
import { hasState } from '../partStates'
import { partNumber, workText } from '../partTexts'
import { OBSERVATIONS, observationsSubjectOf, subjectOf } from '../repairCalls'
import { REPAIR_PARTS_PATH } from '../useRepairParts'
import { fetchWorkPartDetails } from './fetchWorkPartDetails'

/**
 * True with travel, false without, undefined if the question is closed.
 */
const askIfTravelCounts = () =>
  askEither(
    t('repairDetails.valuation.travelTitle'),
    t('repairDetails.valuation.travelText'),
    t('repairDetails.valuation.withTravel'),
    t('repairDetails.valuation.withoutTravel'),
  )

/** The part on the details page. The store holds that part or none, never an earlier one. */
export function useWorkPartDetails(workPartId: number) {
  const store = useRepairPartsStore()
  const { stack, isActive, leave } = usePage()
  // erp and reload need each other. This works because the function is hoisted and uses erp only
  // when it runs.
  const erp: ErpCall = useErpCall({ subject: subjectOf(workPartId), reload })
  let openReads = 0

  // With two reloads at once, the overtaken one gives undefined and lowers the count from 2 to 1,
  // so it does not leave the page. The last to end decides.
  async function reload() {
    openReads++
    const details = await fetchWorkPartDetails(erp, workPartId, { latest: 'details' })
    // Null, for a part that no longer exists, empties the store; undefined keeps the part that is
    // shown.
    if (details !== undefined) store.workPartDetails = details
    if (!--openReads && !store.workPartDetails) await leave()
  }

  /** Observations that are still on their way must not reach a part that is valued already. */
  const afterObservations = [
    subjectOf(workPartId),
    ...OBSERVATIONS.map(field => observationsSubjectOf(field, workPartId)),
  ]

  async function generateConsumptions(steps: ErpSteps) {
    // Another tablet may have paused or resumed it since.
    const part = await fetchWorkPartDetails(steps, workPartId, { preloader: t('common.loadingData') })
    if (!part) return
    // Hours of workers who are still active are not complete, so valuing stops and the reload
    // shows who is at work.
    if (part.NumeroTrabajadoresActivos > 0) {
      BkNotification.Failure(t('repairDetails.valuation.stillOpen'))
      return erp.reload()
    }
    const text = [t('repairDetails.valuation.question')]
    if (hasState(part, 'valued')) text.push(t('repairDetails.valuation.again'))
    const question = { title: t('repairs.goOn'), text: text.join('\n') }
    if (!(await steps.ask(() => confirm(question)))) return
    // Without work at the client's home there is no travel to ask about.
    const withTravel = part.TrabajosEnDomicilio ? await steps.ask(askIfTravelCounts) : false
    // Compared with undefined because false is a valid answer: valuing without travel.
    if (withTravel === undefined) return

    return steps.writeAction(() => callGenerateRealHoursConsumptions(workPartId, withTravel), {
      preloader: t('repairDetails.valuation.valuing'),
      ...byToast(t('repairDetails.valuation.failed')),
    })
  }

  async function value(part: WorkPartDetails) {
    const done = await erp.operation(generateConsumptions, {
      what: workText(partNumber(part), t('repairDetails.valuation.start')),
      subject: afterObservations,
    })
    // If the user has gone to another page meanwhile, the report must not open on top of it.
    if (!done || !isActive.value) return
    // Not awaited, so the report does not wait for the reload.
    void reload()
    await stack.open(`${REPAIR_PARTS_PATH}/finishReport`, { workPartId })
  }

  // Emptied before the first load: a part left from an earlier page would be shown, and would keep
  // this page open after a failure.
  store.workPartDetails = null
  onPageShown(reload)

  return { erp, reload, value }
}
