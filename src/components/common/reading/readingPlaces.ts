import { onBeforeUnmount, onMounted } from 'vue'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { isSessionLost } from '@/js/common/session'
import { t } from '@/js/i18n'
import { refuseReading } from './refuseReading'

/** A part of the screen that has no reading field, but takes codes or knows what to do first. */
interface Place {
  element: () => Element | null
  take?: (codigo: string) => unknown
  advice?: () => string | undefined
  /** For a scanner that opens by its icon: whether it opens now. */
  canOpen?: () => boolean
}

/** The one built last comes first: what was added to a page before the page. */
let places: Place[] = []

const topOverlay = () => [...document.querySelectorAll(':is(.popup, .actions-modal).modal-in')].at(-1)

const isShown = (element: Element | null): element is Element =>
  !!element && !element.closest('[inert], .modal-out') && !!element.getClientRects().length

/**
 * The kit moves whatever opens to the end of the app, so what follows the top popup or question lies over it. A
 * dialog always does.
 */
export function isInFront(element: Element | null) {
  // Below an alert a screen goes on taking codes. Without a session it would lose them.
  if (!isShown(element) || isSessionLost.value) return false
  const top = topOverlay()
  return (
    !top ||
    !!element.closest('[role="alertdialog"]') ||
    !!(top.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING)
  )
}

const placesInFront = () => places.filter(({ element }) => isInFront(element()))

const adviceInFront = () =>
  placesInFront()
    .map(({ advice }) => advice?.())
    .find(advice => advice)

function usualAdvice() {
  const isAsked = !!shownDialog.value && shownDialog.value.kind !== 'preloader'
  const reachable = isAsked ? [] : placesInFront()
  const scanners = reachable.flatMap(({ canOpen }) => canOpen?.() ?? [])
  if (scanners.includes(true)) return t('codeScanner.info.tapReaderIcon')
  if (scanners.length) return t('codeScanner.info.clearChoiceFirst')
  // Where nothing below takes codes either, it would not help to close what lies in front.
  const isCovered = places.some(place => isShown(place.element()) && !reachable.includes(place))
  return t(isCovered ? 'codeScanner.info.closeThisFirst' : 'codeScanner.info.noCodesHere')
}

/** For a field that is locked: unless the screen knows better, reading again will help. */
export const refuseForNow = (codigo: string) => refuseReading(codigo, adviceInFront())

export const takerInFront = () => placesInFront().find(({ take }) => take)

export function takeOrRefuse(codigo: string) {
  const taker = takerInFront()
  if (taker) taker.take!(codigo)
  else refuseReading(codigo, adviceInFront() ?? usualAdvice())
}

export function usePlace(place: Place) {
  onMounted(() => void (places = [place, ...places]))
  onBeforeUnmount(() => void (places = places.filter(other => other !== place)))
}

/** What is scanned while this is in front goes to `take`, unless a reading field is in front too. */
export const useReadings = (element: Place['element'], take: (codigo: string) => unknown) =>
  usePlace({ element, take })

/** While no code can be taken here: says what to do first. */
export const useScanAdvice = (element: Place['element'], advice: () => string | undefined) =>
  usePlace({ element, advice })
