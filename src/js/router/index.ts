import { createPageStack } from '@/js/common/pageStack'

/** The routes come with the main view. */
export const mainStack = createPageStack([])

export const loadMainView = async () => (await import('./mainView')).MainView
