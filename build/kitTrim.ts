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

/** The kit only paints a disabled button so: a key still presses it, and a screen reader offers it. */
const trulyDisabled = (code: string) =>
  code.replace('href: hrefComputed,', "$& disabled: (tag.value === 'button' && props.disabled) || undefined,")

/** Keeps out of the start what the sign-in view does not use of the kit. */
export const kitTrim = (): Plugin => ({
  name: 'kit-trim',
  enforce: 'pre',
  apply: 'build',
  config: () => ({ build: { rolldownOptions: { experimental: { lazyBarrel: true } } } }),
  load: id => Object.entries(STAND_INS).find(([file]) => id.endsWith(file))?.[1],
  // Otherwise every component that any page has would come with the first one.
  transform(code, id) {
    if (!id.includes('/node_modules/framework7-vue/')) return
    // The bundler skips the unused parts of an index only if that has nothing but re-exports.
    const asIndex = code.replace('export default Framework7Vue', 'export { Framework7Vue as default }')
    return {
      code: id.endsWith('/components/button.js') ? trulyDisabled(code) : asIndex,
      moduleSideEffects: false,
    }
  },
})
