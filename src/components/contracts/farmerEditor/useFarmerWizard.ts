/*
 * Carries one reactive farmer draft through numbered steps and stores it at the end. Moving on
 * needs the current step's own checks and then the search inputs to pass, while moving back needs
 * neither. The last action updates the given farmer or adds a new one, then returns to the
 * contracts page instead of just leaving.
 */
import { reactive, ref } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { SyncStatus, type Farmer } from '@/js/repositories/contracts/rows'
import { Farmers } from '@/js/services/contracts/Farmers'
import { useEditor } from '../forms/useEditor'
import { useForm } from '../forms/useForm'
import { draftOf, errorsOfStep } from './farmerDraft'

export function useFarmerWizard(edited?: Farmer | null) {
  const { stack } = usePage()
  const form = useForm()
  const farmer = reactive(draftOf(edited))
  const { isLoaded, canSave, store } = useEditor(undefined, () => farmer)
  const step = ref(1)

  function goTo(next: number) {
    // This must run before `step` changes: going from 3 to 2 leaves the inputs marked, going from
    // 1 to 2 starts them unmarked.
    form.reset(next < step.value)
    step.value = next
  }

  function nextStep() {
    form.mark() // The wizard's own checks decide.
    const errors = errorsOfStep(step.value, farmer)
    if (errors.length) BkNotification.Alert(errors.join('\n'), t('contracts.farmer.reviewErrors'))
    else if (form.checkSearches()) goTo(step.value + 1)
  }

  const addNewFarmer = () =>
    store(
      () =>
        edited
          ? Farmers.updateById(edited.id, { ...farmer, sync_status: SyncStatus.PendingSave }, edited)
          : Farmers.add({ ...farmer, code: '' }),
      () => stack.returnTo('/commercialisation/contracts/frmContracts'),
    )

  return { farmer, step, isLoaded, canSave, nextStep, prevStep: () => goTo(step.value - 1), addNewFarmer }
}
