/*
 * Gives the repair screens the store's state as refs, the rules on who may do what, and the
 * openers of the details and sign pages. Route work is allowed on any day if a parameter says so,
 * otherwise only while both ends of the chosen range pass isAtWorkOn. The number of a part is
 * looked up in what the store has loaded.
 */
import type { WorkPart } from '@tillora/common/reparaciones'
import { useParamRef } from '@tillora/params'
import { storeToRefs } from 'pinia'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import type { SignTypes } from '@/js/enums/externalRepairParts'
import { t } from '@/js/i18n'
import { entorno } from '@/js/stores/entorno'
import { useRepairPartsStore } from '@/js/stores/repairParts'
import { isAtWorkOn } from '@/js/utils/workingDay'
import { partNumber } from './partTexts'

export const REPAIR_PARTS_PATH = '/repairs/repairParts'

export const enterpriseGroupId = () => entorno()?.GrupoEmpresarial?.Id

/** Empty as long as no screen has loaded the part. */
export function numberOf(workPartId: number) {
  const { workPartDetails, workParts } = useRepairPartsStore()
  // The details stand first, so they win over the list's entry for the same part. They may be
  // null, hence the optional access.
  const part = [workPartDetails, ...(workParts ?? [])].find(part => part?.Id_ParteProduccion === workPartId)
  return part ? partNumber(part) : ''
}

/** What the repair screens share: their state, who may do what, and the ways from one to another. */
export function useRepairParts() {
  const store = useRepairPartsStore()
  const { stack } = usePage()
  const allowsAnyDay = useParamRef('PermitirTrayectosMultiplesDiasParteReparacion')

  /** Asked at the tap: the list may have been open since yesterday. */
  function isAllowedToDoRouteOperation(now = new Date()) {
    const { selectedDate: range } = store
    // Without a range only the parameter can allow it. One end that fails is enough to refuse a
    // range of several days.
    return allowsAnyDay.value || (!!range && [range.Init, range.End].every(day => isAtWorkOn(day, now)))
  }

  function checkIsAllowedToDoRouteOperation() {
    const isAllowed = isAllowedToDoRouteOperation()
    if (!isAllowed) BkNotification.Failure(t('repairs.route.otherDays'))
    return isAllowed
  }

  return {
    ...storeToRefs(store),
    isAllowedToDoRouteOperation,
    checkIsAllowedToDoRouteOperation,
    // A part without an owner is nobody's. Without the first test, an undefined owner would equal
    // the undefined id of a missing worker.
    isUserResponsibleWorkPart: ({ Id_TrabajadorPropietario: id }: WorkPart) =>
      !!id && id === store.worker?.Id,
    navigateToPartDetails: (workPartId: number) => stack.open(`${REPAIR_PARTS_PATH}/details`, { workPartId }),
    navigateToSignPage: (workPartId: number, signType: SignTypes, canGoBack = true) =>
      stack.open(`${REPAIR_PARTS_PATH}/sign`, { workPartId, signType, canGoBack }),
  }
}
