import type { Plugin } from 'vite'

/** Pages stand in a stack of our own, but the kit's app makes a router and a history all the same. */
const STAND_INS = {
  '/framework7/modules/router/router-class.js': 'export default class { static use() {} }',
  '/framework7/shared/history.js': 'export default { init() {} }',
  '/framework7/components/view/view-class.js': 'export default class {}',
  '/framework7-vue/shared/components-router.js': 'export default {}',
  // Every list input would bring it, and no page has one.
  '/framework7-vue/components/text-editor.js': 'export default {}',
}

const REPLACED = {
  // The bundler skips the unused parts of an index only if that has nothing but re-exports.
  '/framework7-vue/framework7-vue.js': [
    'export default Framework7Vue',
    'export { Framework7Vue as default }',
  ],
  // The kit only paints a disabled button so: a key still presses it, and a screen reader offers it.
  '/framework7-vue/components/button.js': [
    'href: hrefComputed,',
    "$& disabled: (tag.value === 'button' && props.disabled) || undefined,",
  ],
} as const

const forFile = <Value>(values: Record<string, Value>, id: string) =>
  Object.entries(values).find(([file]) => id.endsWith(file))?.[1]

/** Keeps out of the start what the sign-in view does not use of the kit. */
export const kitTrim = (): Plugin => ({
  name: 'kit-trim',
  enforce: 'pre',
  apply: 'build',
  config: () => ({ build: { rolldownOptions: { experimental: { lazyBarrel: true } } } }),
  load: id => forFile(STAND_INS, id),
  // Otherwise every component that any page has would come with the first one.
  transform(code, id) {
    if (!id.includes('/node_modules/framework7-vue/')) return
    const [text, ours] = forFile(REPLACED, id) ?? ['', '']
    if (!code.includes(text)) this.error(`The kit has changed: "${text}" is missing`)
    return { code: code.replace(text, ours), moduleSideEffects: false }
  },
})
