import { onDevice } from './onDevice'

/** Every press reaches the app as the event "backbutton" on the document. */
export interface BackButton {
  connect(): void
}

const SPARE_STEPS = 10

const press = () => document.dispatchEvent(new Event('backbutton'))

const stepOf = (state: { step?: number } | null) => state?.step

/**
 * The browser's own button would leave the app, so it gets steps to take back. They are added with a tap, as browsers
 * skip others, and numbered, as it also goes forward.
 */
function takeBrowserBack() {
  let step = stepOf(history.state) ?? 0
  history.replaceState({ step }, '')
  const fillUp = () => {
    while (step < SPARE_STEPS) history.pushState({ step: ++step }, '')
  }
  document.addEventListener('click', fillUp, true)
  addEventListener('popstate', ({ state }) => {
    const before = step
    step = stepOf(state) ?? before
    if (step < before) press()
  })
}

const inBrowser: BackButton = {
  connect() {
    document.addEventListener('keydown', ({ key, repeat, defaultPrevented }) => {
      if (key === 'Escape' && !repeat && !defaultPrevented) press()
    })
    takeBrowserBack()
  },
}

export const backButton = onDevice('backButton') ?? inBrowser
