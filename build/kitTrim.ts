import type { Plugin } from 'vite'

/** Pages stand in a stack of our own, but the kit's app makes a router and a history all the same. */
const STAND_INS = {
  '/framework7/modules/router/router-class.js': 'export default class { static use() {} }',
  '/framework7/shared/history.js': 'export default { init() {} }',
  '/framework7/components/view/view-class.js': 'export default class {}',
  '/framework7-vue/shared/components-router.js': 'export default {}',
}

/** Keeps out of the start what the sign-in view does not use of the kit. */
export const kitTrim = (): Plugin => ({
  name: 'kit-trim',
  enforce: 'pre',
  apply: 'build',
  load: id => Object.entries(STAND_INS).find(([file]) => id.endsWith(file))?.[1],
  // The package does not say so itself, so every component that any page has would come with the first one.
  transform: (_, id) => (id.includes('/node_modules/framework7-vue/') ? { moduleSideEffects: false } : null),
})
