import {
  computed,
  defineComponent,
  getCurrentInstance,
  h,
  hasInjectionContext,
  inject,
  nextTick,
  onErrorCaptured,
  onMounted,
  provide,
  ref,
  shallowRef,
  watch,
} from 'vue'
import type { Component, InjectionKey, Ref } from 'vue'
import { t } from '@/js/i18n'
import { Log } from '@/js/common/BKDebuggingSupport'
import { takeFailedCode } from '@/js/common/failedCode'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldLateTap, shieldTaps } from '@/js/common/feedback/dialogs'

type Props = Record<string, unknown>

/** A row of an area's route table. */
export interface PageRoute {
  /** Letter case and a final slash do not matter; ":name" stands for one segment. */
  path: string
  page: () => Promise<{ default: Component }>
  /** For what the opener does not pass. */
  props?: Props
  meta?: { useNewStyles?: boolean }
  /** A heavy page of daily use: it is fetched as soon as a menu offers it, or the path given here. */
  loadAhead?: boolean | string
  /** The page's entry in the catalogue of forms. `module` is a module or submodule of `ModuleProcessMappings`. */
  form?: { module: { Name: string }; Name: string; Id?: number }
  /** What the information bar calls a page without such an entry. */
  name?: string
}

/** The path of the last row, which takes what no other one does. */
export const ANY_PATH = '(.*)'

interface OpenPage {
  id: symbol
  path: string
  route: PageRoute
  content: Component
  failure?: unknown
}

export type PageStack = ReturnType<typeof createPageStack>

interface Surroundings {
  stack: PageStack
  isActive: Ref<boolean>
  /** The same, but true from the page's first moment on: it may write as it opens. */
  isOnTop: () => boolean
  /** Goes back only if this page is on top when its turn comes: for a reply that may find the user elsewhere. */
  leave: () => Promise<void>
}

const surroundings: InjectionKey<Surroundings> = Symbol('page')

/** The slide, and the second tap of a double tap, which must not reach the next page. */
const CHANGE_MS = 250
const LOAD_MS = 15_000
const after = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))

const patternOf = ({ path }: PageRoute) =>
  new RegExp(`^${path.replace(/\/$/, '').replace(/:(\w+)/g, '(?<$1>[^/]+)')}/?$`, 'i')

const isSameRecord = (a: Props, b: Props) => Object.keys({ ...a, ...b }).every(name => a[name] === b[name])

async function load(route: PageRoute) {
  try {
    const loaded = await Promise.race([route.page(), after(LOAD_MS)])
    if (!loaded) throw new Error(`The page ${route.path} does not arrive`)
    return loaded
  } catch (error) {
    BkNotification.Failure(t('common.checkYourConnection'))
    void takeFailedCode(route, error)
    throw error
  }
}

/** Pages on top of one another. Those below live on; one that leaves the stack is destroyed. */
export function createPageStack(routes: PageRoute[]) {
  const pages = shallowRef<OpenPage[]>([])
  const front = shallowRef<OpenPage>()
  const settled = shallowRef<OpenPage>()
  const changes = ref(0)
  let lastChange: Promise<unknown> = Promise.resolve()
  let opening: { path: string; props: Props; done: Promise<void> } | undefined

  const routeOf = (path: string) => routes.find(route => patternOf(route).test(path))

  async function build(path: string, props?: Props) {
    const route = routeOf(path)
    if (!route) throw new Error(`There is no page ${path}`)
    const loaded = await load(route)
    Log({ $options: loaded.default }, 'open')

    const allProps = { ...route.props, ...patternOf(route).exec(path)?.groups, ...props }
    const content = defineComponent(() => {
      provide(surroundings, {
        stack,
        isActive: computed(() => front.value === page),
        isOnTop: () => pages.value.at(-1) === page,
        async leave() {
          const isInFront = front.value === page
          await change(pages => (pages.length > 1 && pages.at(-1) === page ? pages.slice(0, -1) : pages))
          if (isInFront) shieldTaps() // One more was perhaps meant for the page that has gone.
        },
      })
      const self = getCurrentInstance()?.proxy
      onErrorCaptured((error, source) => {
        if (source?.$parent === self) page.failure ??= error // A broken part of a page does not count.
      })
      return () => h(loaded.default, allProps)
    })
    const page: OpenPage = { id: Symbol(path), path, route, content }
    return page
  }

  /** Changes wait for their turn. One that fails leaves the pages as they are. */
  function change(next: (pages: OpenPage[]) => OpenPage[] | Promise<OpenPage[]>) {
    const done = lastChange.then(async () => {
      const before = pages.value
      const wanted = await next(before)
      const top = wanted.at(-1)
      if (top && !before.includes(top)) {
        pages.value = [...before, top] // The others stay until the new page has proved to work.
        await nextTick()
        if (top.failure) {
          pages.value = before
          BkNotification.Failure(t('common.pageNotShown'))
          throw top.failure
        }
      }
      pages.value = wanted
      await nextTick()
      if (front.value === top) return
      front.value = top
      shieldLateTap()
      await after(CHANGE_MS)
      settled.value = top
    })
    opening = undefined
    changes.value++
    lastChange = done.catch(() => {}).finally(() => changes.value--)
    return done
  }

  const stack = {
    routes,
    pages,
    /** The page in front, from the start of the change that brings it. */
    front,
    /** The same once the change is over. */
    settled,
    /** How many changes are under way or waiting. */
    changes,

    open(path: string, props: Props = {}) {
      if (changes.value && opening?.path === path && isSameRecord(opening.props, props)) return opening.done
      const done = change(async pages => [...pages, await build(path, props)])
      opening = { path, props, done }
      return done
    },
    back: () => change(pages => (pages.length > 1 ? pages.slice(0, -1) : pages)),
    replace: (path: string, props?: Props) =>
      change(async pages => [...pages.slice(0, -1), await build(path, props)]),
    /** Lands on a fresh page in place of the nearest `inPlaceOf` below, or else of the page below. */
    returnTo: (path: string, props?: Props, inPlaceOf = path) =>
      change(async pages => {
        const place = pages.slice(0, -1).findLastIndex(({ route }) => route === routeOf(inPlaceOf))
        return [...pages.slice(0, place < 0 ? -2 : place), await build(path, props)]
      }),
    clearBelow: () => change(pages => pages.slice(-1)),
    clear: () => change(() => []),
  }
  return stack
}

/** For the root of the app, so that the menu and others outside of the pages have a stack too. */
export const provideMainStack = (stack: PageStack) =>
  provide(surroundings, { stack, isActive: ref(true), isOnTop: () => true, leave: async () => {} })

/** The stack that a component stands in, and whether its page is in front. */
export function usePage() {
  const page = inject(surroundings)
  if (!page) throw new Error('The root of the app provides no page stack')
  return page
}

/** Whether the component's page is covered by none. What stands in no page never is. */
export function watchPageInFront() {
  const page = hasInjectionContext() ? inject(surroundings, undefined) : undefined
  return () => page?.isOnTop() ?? true
}

/** Each time the page comes to the front, the first time included. */
export function onPageShown(run: () => unknown) {
  const { isActive } = usePage()
  onMounted(() => isActive.value && run())
  watch(isActive, active => active && run())
}
