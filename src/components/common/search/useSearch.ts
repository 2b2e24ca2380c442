import { computed, ref, shallowRef, watch } from 'vue'
import { toastConnectionFailed, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldTaps } from '@/js/common/feedback/dialogs'
import { t, withColon } from '@/js/i18n'
import { notifyReadingError } from '@/js/utils/notifyReadingError'
import { valueAt } from '@/js/utils/valueAt'
import { openSearchPreloader } from './searchPreloader'
import { isSameRecord, recordsContaining } from './searchRecords'
import { requestList, requestMatches } from './searchRequests'
import type { SearchProps } from './searchTypes'
import type { SearchChoice } from './useSearchChoice'

/** The one subject of a field's requests: only the newest counts. */
export const SEARCH = 'search'

export type Search<T> = ReturnType<typeof useSearch<T>>

/** The three ways to a record: the whole list, a text, and the arrows. */
export function useSearch<T>(props: SearchProps<T>, choice: SearchChoice<T>, erp: ErpCall) {
  const { text, selection, isChosen, isListOpen, choose } = choice
  /** The list loaded last. */
  const entityList = shallowRef<readonly T[]>()

  const openRequests = ref(0)
  const isSearching = computed(() => openRequests.value > 0)

  let onGivenUp = () => {}
  /** Kept when the user waits no longer for the search that is under way. Its reply still counts. */
  const givenUp = () => new Promise<void>(resolve => (onGivenUp = resolve))

  async function ask<Reply>(request: () => Promise<Reply>) {
    const closePreloader = openSearchPreloader(props.searchText, props.searchCancellationText, () =>
      onGivenUp(),
    )
    openRequests.value++
    const reply = await erp.read(request, {
      latest: SEARCH,
      preloader: false,
      tellFailure: toastConnectionFailed,
    })
    closePreloader()
    // Not before the reply has been handled, or the field would seem at rest in between.
    setTimeout(() => openRequests.value--)
    return reply
  }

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

  async function matchesOf(wanted: string, isScanned: boolean, isTyped: boolean) {
    if (!props.defaultEtitiesList) {
      isChosen.value = false
      return ask(() => requestMatches(props, wanted, isScanned, isTyped))
    }
    erp.forget(SEARCH)
    const matches = recordsContaining(
      props.defaultEtitiesList,
      props.propertyEntityShownInput,
      wanted,
      isScanned,
    )
    return matches.length ? matches : null
  }

  /** What is listed no more may be found within the number of another one. A label may have the series before it. */
  function isWithinNumber(code: string, match: T) {
    const number = props.numberPath && String(valueAt(match, props.numberPath) ?? '')
    const wanted = code.slice(code.lastIndexOf('/') + 1)
    return !!wanted && !!number && number !== wanted && number !== code && number.includes(wanted)
  }

  /** `code` was read, and not typed: whoever reads looks at the goods and not at the screen. */
  async function searchText({ isScanned = false, code = '' }, onNothingFound?: () => void) {
    selection.value = undefined
    // Keyboards of tablets put a blank behind a word that they complete.
    const matches = await matchesOf(text.value.trim(), isScanned, !code)
    if (matches?.length === 1 && !isWithinNumber(code, matches[0]!)) choose(matches[0]!, true)
    else if (matches) offer(matches)
    else if (matches === null) {
      // Right after a sign-in the lines, for one, may still be on their way.
      const isListEmpty = props.defaultEtitiesList?.length === 0
      const reason = t(isListEmpty ? 'searchEntityERP.nothingYet' : 'searchEntityERP.noResultsToastText')
      if (code) notifyReadingError(`${withColon(code)} ${reason}`)
      else BkNotification.Failure(reason)
      const isProcedure = props.procedureForSearch && !props.defaultEtitiesList
      // Searched again at each tap elsewhere, it would take the focus back and the tap with it.
      if (props.controlBlur || (isProcedure && !props.keepFieldValue)) text.value = ''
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

  return { entityList, isSearching, givenUp, GetEntity, searchText, step }
}
