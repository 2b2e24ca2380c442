/*
 * Puts together the information bar from settings, the signed-in user's data and the page stack.
 * The name of the current page feeds the list of items; the configured order and one switch per
 * item reduce that list to the visible ones, which are then split into a left and a right part.
 * Everything is computed, so the bar follows changes of page, user or setting by itself.
 */
import { useSettingRef } from '@tillora/settings'
import { computed } from 'vue'
import { useBarOrder } from '@/composables/useBarOrder'
import { APP_VERSION } from '@/js/common/constants'
import { getRouteNameByForm, totalFormsOf } from '@/js/common/shell/developerModeForms'
import { ANY_PATH, usePage } from '@/js/common/pageStack'
import { useAppConfigStore } from '@/js/stores/appConfig'

/**
 * The key ties an item to its switch in informationBarRefs and to its place in the configured
 * order, so a new key needs both.
 */
export interface InformationBarItem {
  key: 'username' | 'route' | 'center' | 'appVersion'
  /** Message key. */
  title: string
  settingName: string
  icon?: string
  text?: string
  /** Message key of the tooltip. */
  hint?: string
  /**
   * Hides the item even when its switch is on.
   */
  isHidden?: boolean
  clickable?: boolean
}

/** The strip at the foot of the main view: who is signed in, on which page, in which centre, with which version. */
export function useInformationBar() {
  const { stack } = usePage()
  const appConfig = useAppConfigStore()
  const showBar = useSettingRef('BarraInformacion.MostrarBarra')
  const order = useBarOrder('BarraInformacion.OrdenElementos')
  const informationBarRefs = {
    username: useSettingRef('BarraInformacion.MostrarNombreUsuario'),
    route: useSettingRef('BarraInformacion.MostrarRuta'),
    center: useSettingRef('BarraInformacion.MostrarCentro'),
    appVersion: useSettingRef('BarraInformacion.MostrarVersionApp'),
  }
  const TOTAL_FORMS = totalFormsOf(stack.routes)

  /** A page without a name belongs to the nearest one below that has one. */
  const pageName = computed(() => {
    const routes = stack.pages.value.map(({ route }) => route)
    // A route that matched nothing must not borrow the name of the page below it.
    if (routes.at(-1)?.path === ANY_PATH) return
    // Home is left out once something lies above it, or each nameless page opened from it would
    // bear its name.
    const aboveHome = routes.length > 1 ? routes.filter(({ path }) => path !== '/') : routes
    const names = aboveHome.map(({ name, path }) => name ?? getRouteNameByForm(path, TOTAL_FORMS))
    // Takes the topmost name: for '/load' named Cargas with a nameless '/lines' above it, Cargas.
    // Undefined when none has one.
    return names.findLast(Boolean)
  })

  const items = computed(() => {
    const page = pageName.value
    // Empty until the login data is there; the item stays, unlike the route item, which is hidden
    // without a name.
    const user = appConfig.userLoginData?.UserName ?? ''
    const center = appConfig.userEnviroment?.EntornoDeTrabajo?.Centro?.Nombre ?? ''
    const all: InformationBarItem[] = [
      {
        key: 'username',
        title: 'informationBar.username',
        settingName: 'showUsername',
        icon: 'person-fill',
        text: user,
      },
      {
        key: 'route',
        title: 'informationBar.route',
        settingName: 'showRoute',
        icon: 'home-fill',
        text: page,
        isHidden: !page,
      },
      {
        key: 'center',
        title: 'informationBar.center',
        settingName: 'showCenter',
        icon: 'location_on',
        text: center,
      },
      {
        key: 'appVersion',
        title: 'informationBar.appVersion',
        settingName: 'showAppVersion',
        icon: 'info',
        text: APP_VERSION,
      },
    ]
    return all.map(item => ({ ...item, hint: item.title }))
  })

  // Goes through the order and not the items, so a key without an item yields nothing and an item
  // missing from the order is not shown.
  const visibleItems = computed(() =>
    order.value
      .flatMap(key => items.value.filter(item => item.key === key))
      .filter(({ key, isHidden }) => informationBarRefs[key].value && !isHidden),
  )
  /** The last item stands at the right, unless it is the only one. */
  const leftCount = computed(() => Math.max(visibleItems.value.length - 1, 1))

  // Whether the bar shows depends on the switches and not on visibleItems, so a nameless page does
  // not make it vanish.
  return {
    items,
    configurableItems: items,
    visibleItems,
    leftItems: computed(() => visibleItems.value.slice(0, leftCount.value)),
    rightItems: computed(() => visibleItems.value.slice(leftCount.value)),
    informationBarRefs,
    shouldShowInformationBar: computed(
      () => showBar.value && Object.values(informationBarRefs).some(shown => shown.value),
    ),
  }
}
