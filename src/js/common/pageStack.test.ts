/*
 * Drives a real page stack inside a small Vue app and reads the outcome from the rendered
 * paragraphs and a log of page events. Each test calls start, which opens its paths and empties
 * the log, then makes its own moves and awaits shown, which runs the fake clock until no change is
 * left. The app, the log and the latest page's leave function are shared variables that start and
 * the pages set anew, so a test must call start before it uses them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, onUnmounted, watch, type App } from 'vue'
import { t } from '@/js/i18n'
import {
  ANY_PATH,
  createPageStack,
  onPageShown,
  provideMainStack,
  usePage,
  type PageRoute,
} from './pageStack'
import { tapsAreShielded } from '@/js/common/feedback/dialogs'
import { shownToasts } from '@/js/common/feedback/toasts'

let app: App
let events: string[]
let leaveLatest: () => Promise<void>

/** A page that shows its name and properties, and tells what happens to it. */
const page = (name: string) => async () => ({
  default: defineComponent({
    inheritAttrs: false,
    // Properties are not declared, so they arrive as attributes; a broken page throws before it
    // registers any hook and therefore logs nothing.
    setup(_, { attrs }) {
      if (attrs.broken) throw new Error('Broken set-up')
      const { leave, isActive } = usePage()
      leaveLatest = leave
      onPageShown(() => events.push(`${name} shown`))
      // Logs only the turn to false. A page that leaves the stack is unmounted before the front
      // changes, so it logs "gone" without "covered".
      watch(isActive, active => active || events.push(`${name} covered`))
      onUnmounted(() => events.push(`${name} gone`))
      return () => h('p', [name, ...Object.values(attrs).map(value => JSON.stringify(value))].join(' '))
    },
  }),
})

/**
 * The first matching row wins, so the catch-all has to stay last.
 */
const routes: PageRoute[] = [
  { path: '/', page: page('home') },
  { path: '/orders/', page: page('orders') },
  { path: '/newOrder', page: page('new') },
  { path: '/farmers/:farmerID', page: page('farmer') },
  { path: '/field', page: page('field'), props: { farmerId: 0 } },
  { path: '/failing', page: () => Promise.reject(new Error('Failed to fetch')) },
  { path: '/hanging', page: () => new Promise(() => {}) },
  { path: ANY_PATH, page: page('missing') },
]

async function start(...paths: string[]) {
  const stack = createPageStack(routes)
  const root = document.createElement('div')
  app = createApp(() =>
    h(
      defineComponent(() => {
        provideMainStack(stack)
        return () => stack.pages.value.map(({ id, content }) => h(content, { key: id }))
      }),
    ),
  )
  // The stack notes a broken page's error but lets it travel on, and it ends in these silent
  // handlers.
  app.config.errorHandler = app.config.warnHandler = () => {}
  app.mount(root)

  /** The pages from the bottom up, once every change is over. */
  async function shown() {
    // This also runs out the 15 seconds that the stack grants a page that never arrives.
    await vi.runAllTimersAsync()
    return [...root.querySelectorAll('p')].map(({ textContent }) => textContent)
  }
  events = []
  for (const path of paths) void stack.open(path)
  await shown()
  events = []
  return { stack, shown }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => app.unmount())

// The 42 is quoted because a path segment stays a string, while the 0 comes from the route's own
// properties and gives way to the opener's 7.
it.each([
  ['/ORDERS', {}, 'orders'],
  ['/NewOrder/', {}, 'new'],
  ['/farmers/42', {}, 'farmer "42"'],
  ['/farmers/42/fields', {}, 'missing'],
  ['/field', {}, 'field 0'],
  ['/field', { farmerId: 7, fieldId: 3 }, 'field 7 3'],
])('%s with %j opens: %s', async (path, props, opened) => {
  const { stack, shown } = await start()
  void stack.open(path, props)
  expect(await shown()).toEqual([opened])
})

it('keeps a covered page alive, and destroys the one that is left', async () => {
  const { stack, shown } = await start('/')
  void stack.open('/orders')
  await shown()
  expect(events.splice(0)).toEqual(['home covered', 'orders shown'])
  void stack.back()
  await shown()
  // The page is removed one tick before the front changes, hence this order.
  expect(events).toEqual(['orders gone', 'home shown'])
})

it('a page that a reply takes away keeps the next tap off the page below', async () => {
  const { shown } = await start('/', '/orders')
  const isShielded = leaveLatest().then(() => tapsAreShielded.value)
  expect(await shown()).toEqual(['home'])
  expect(await isShielded).toBe(true)
  // The page has already gone, so the stack stays as it is and no timer is started; awaiting this
  // under the fake clock cannot hang.
  await leaveLatest()
  expect(tapsAreShielded.value).toBe(false)
})

type Stack = ReturnType<typeof createPageStack>

// All start from home, orders, farmer, new. With no field page below, returnTo drops the top two
// and adds the new one: home, orders, field 0.
it.each<[string, (stack: Stack) => unknown, string[]]>([
  ['replace', stack => stack.replace('/field'), ['home', 'orders', 'farmer "1"', 'field 0']],
  ['returnTo a page below', stack => stack.returnTo('/orders', { id: 5 }), ['home', 'orders 5']],
  ['returnTo in place of another', stack => stack.returnTo('/field', {}, '/orders'), ['home', 'field 0']],
  ['returnTo a page that is not below', stack => stack.returnTo('/field'), ['home', 'orders', 'field 0']],
  ['clearBelow', stack => stack.clearBelow(), ['new']],
  ['back stops at the first page', stack => [1, 2, 3, 4, 5].map(() => stack.back()), ['home']],
  ['clear during a change', stack => [stack.open('/field'), stack.clear()], []],
])('%s', async (_, move, left) => {
  const { stack, shown } = await start('/', '/orders', '/farmers/1', '/newOrder')
  move(stack)
  expect(await shown()).toEqual(left)
})

it('serves calls in their turn, and takes a double tap as one', async () => {
  const { stack, shown } = await start('/')
  void [stack.open('/orders'), stack.open('/orders')]
  void [stack.open('/field', { farmerId: 1 }), stack.open('/field', { farmerId: 2 })]
  // The back in between ends the double-tap check, so the second open counts as a new one.
  void [stack.open('/newOrder'), stack.back(), stack.open('/newOrder')]
  expect(await shown()).toEqual(['home', 'orders', 'field 1', 'field 2', 'new'])
  expect(stack.changes.value).toBe(0)
})

it.each([
  ['/failing', {}, [t('common.checkYourConnection')]],
  ['/hanging', {}, [t('common.checkYourConnection')]],
  ['/newOrder', { broken: true }, [t('common.pageNotShown')]],
])('when %s %j cannot be shown, the user stays and the caller learns it', async (path, props, toasts) => {
  const { stack, shown } = await start('/', '/orders')
  // Reads the toasts as soon as the promise rejects, while shown is still running the timers.
  const told = stack.replace(path, props).catch(() => shownToasts.value.map(({ text }) => text))
  expect(await shown()).toEqual(['home', 'orders'])
  expect(await told).toEqual(toasts)
  expect(events).toEqual([])

  // A failed change must not block those queued after it.
  void stack.back()
  expect(await shown()).toEqual(['home'])
})
