import { f7, f7ready } from 'framework7-vue'
import { toRaw } from 'vue'
import { backButton } from '@/js/device/backButton'
import { answerDialog } from '@/js/common/feedback/dialogs'
import type { PageStack } from '@/js/common/pageStack'

interface Overlay {
  type: string
  el?: HTMLElement
  close: () => unknown
}

/** In the order of their opening. Raw, since the kit reports one now as itself, now as its reactive proxy. */
const overlays = new Set<Overlay>()

/** Whether the element has dealt with the press by itself. */
const handlesBack = (el?: Element | null) =>
  !!el && !el.dispatchEvent(new Event('overlay-back', { cancelable: true }))

function closeTopOverlay() {
  const top = [...overlays].findLast(({ el }) => el?.isConnected)
  if (top && !handlesBack(top.el)) top.close()
  return !!top
}

function closeOnPage(selector: string, close: (el: HTMLElement) => unknown) {
  const el = document.querySelector<HTMLElement>(`.page-current ${selector}`)
  if (el) close(el)
  return !!el
}

function leavePage({ pages, back }: PageStack) {
  // The bar of a page with a way back of its own takes this, unless the page itself has `@overlay-back.prevent`.
  if (handlesBack(document.querySelector('.page-current > .page'))) return true
  if (pages.value.length < 2) return false
  void back()
  return true
}

/** One press undoes one thing, and never leaves the app. */
const goBack = (stack: PageStack) =>
  answerDialog() ||
  closeTopOverlay() ||
  closeOnPage('.searchbar-enabled', el => f7.searchbar.disable(el)) ||
  closeOnPage('.card-opened', el => f7.card.close(el)) ||
  leavePage(stack) ||
  (document.querySelector('.panel-in') && f7.panel.close('.panel-in'))

export function handleAndroidBackButton(stack: PageStack) {
  f7ready(f7 => {
    // The kit's types lack the events that all its overlays share.
    const on = f7.on.bind(f7) as (event: string, handler: (overlay: Overlay) => unknown) => void
    on('modalOpen', overlay => overlay.type !== 'notification' && overlays.add(toRaw(overlay)))
    on('modalClose modalBeforeDestroy', overlay => overlays.delete(toRaw(overlay)))
  })
  document.addEventListener('backbutton', () => goBack(stack))
  backButton.connect()
}
