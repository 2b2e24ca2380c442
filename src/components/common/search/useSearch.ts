import { shallowRef, watch } from 'vue'
import { toastConnectionFailed, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldTaps } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { isSameRecord, recordsContaining } from './searchRecords'
import { requestList, requestMatches } from './searchRequests'
import type { SearchProps } from './searchTypes'
import type { SearchChoice } from './useSearchChoice'

/** The one subject of a field's requests: only the newest counts. */
export const SEARCH = 'search'

/** The three ways to a record: the whole list, a text, and the arrows. */
export function useSearch<T>(props: SearchProps<T>, choice: SearchChoice<T>, erp: ErpCall) {
  const { text, selection, isChosen, isListOpen, choose } = choice
  /** The list loaded last. */
  const entityList = shallowRef<readonly T[]>()

  const ask = <Reply>(request: () => Promise<Reply>) =>
    erp.read(request, {
      latest: SEARCH,
      preloader: props.searchText || undefined,
      cancellable: true,
      backText: props.searchCancellationText || undefined,
      tellFailure: toastConnectionFailed,
    })

  function offer(list: readonly T[]) {
    entityList.value = list
    isListOpen.value = true
    shieldTaps()
  }

  /** Undefined when it has failed, which the user has been told. */
  async function GetEntity(showPopup = true) {
    erp.forget(SEARCH)
    const filter = isChosen.value ? '' : text.value
    const list = props.defaultEtitiesList ?? (await ask(() => requestList(props, filter)))
    if (list && showPopup) offer(list)
    else if (list) entityList.value = list
    return list
  }

  async function matchesOf(wanted: string) {
    if (!props.defaultEtitiesList) {
      isChosen.value = false
      return ask(() => requestMatches(props, wanted))
    }
    erp.forget(SEARCH)
    const matches = recordsContaining(props.defaultEtitiesList, props.propertyEntityShownInput, wanted)
    return matches.length ? matches : null
  }

  async function searchText(onNothingFound?: () => void) {
    selection.value = undefined
    const matches = await matchesOf(text.value)
    if (matches?.length === 1) choose(matches[0]!, true)
    else if (matches) offer(matches)
    else if (matches === null) {
      BkNotification.Toast(t('searchEntityERP.noResultsToastText'))
      if (props.procedureForSearch && !props.defaultEtitiesList && !props.keepFieldValue) text.value = ''
      onNothingFound?.()
    }
  }

  /** Round the list loaded last. The very first step starts at its end, whatever is chosen. */
  async function step(by: 1 | -1) {
    const loaded = entityList.value
    if (loaded && selection.value === undefined) return
    const list = loaded ?? (await GetEntity(false))
    if (!list?.length) return
    const position = loaded?.findIndex(entity => isSameRecord(entity, selection.value)) ?? -1
    const next = position < 0 ? Math.min(by, 0) : (position + by) % list.length
    choose(list.at(next)!, true)
  }

  watch(
    () => props.defaultEtitiesList,
    (list, previous) => {
      if (list && entityList.value === previous && previous) entityList.value = list
    },
  )

  return { entityList, GetEntity, searchText, step }
}
