import { createApp, defineComponent, h } from 'vue'
import { createStores } from '@/js/stores/pinia'
import { createPageStack, provideMainStack } from './pageStack'

/** For tests: an app whose pages show nothing. Each is given by its path and what it sets up. */
export function mountPages(pages: Record<string, () => unknown>) {
  const routes = Object.entries(pages).map(([path, setup]) => {
    const component = defineComponent(() => {
      setup()
      return () => null
    })
    return { path, page: async () => ({ default: component }) }
  })
  const stack = createPageStack(routes)
  const root = defineComponent(() => {
    provideMainStack(stack)
    return () => stack.pages.value.map(({ id, content }) => h(content, { key: id }))
  })
  const app = createApp(root)
  app.use(createStores()).mount(document.createElement('div'))
  return { app, stack }
}
