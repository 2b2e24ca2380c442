import { onDevice } from './onDevice'

/** Every press reaches the app as the event "backbutton" on the document. */
export interface BackButton {
  connect(): void
}

const press = () => document.dispatchEvent(new Event('backbutton'))

const inBrowser: BackButton = {
  connect: () =>
    document.addEventListener('keydown', ({ key, repeat, defaultPrevented }) => {
      if (key === 'Escape' && !repeat && !defaultPrevented) press()
    }),
}

export const backButton = onDevice('backButton') ?? inBrowser
