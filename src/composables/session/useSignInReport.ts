/*
 * Builds an id for the signed-in user from the installation code and the user's id. Once the page
 * is mounted, it gives analytics that id, the company and the user name, then the screen name and
 * a login event.
 */
import { computed, onMounted } from 'vue'
import { appAnalytics } from '@/js/common/shell/appAnalytics'
import { IS_DEVELOPMENT } from '@/js/common/constants'
import { useAppConfigStore } from '@/js/stores/appConfig'

export function useUserUuid() {
  const store = useAppConfigStore()
  const userUuid = computed(() => {
    const installation = store.userEnviroment?.Instalacion?.Codigo
    const user = store.userEnviroment?.EntornoDeTrabajo?.Usuario?.Id
    // Both parts must be truthy: `12` and `5` give `12-5`, while a user id of 0 counts as none and
    // gives undefined.
    return installation && user ? `${installation}-${user}` : undefined
  })
  return { userUuid }
}

/** For the home page: tells the analytics service who has come. */
export function useSignInReport() {
  const { userEnviroment, userLoginData } = useAppConfigStore()
  const { userUuid } = useUserUuid()

  onMounted(() => {
    if (IS_DEVELOPMENT || !userEnviroment || !userLoginData) return
    // Not thrown: the page stack would take the home page for broken.
    if (!userUuid.value) return console.error('Failed to generate UUID')

    const { Codigo, Nombre } = userEnviroment.Instalacion
    appAnalytics.setUserId(userUuid.value)
    appAnalytics.setUserProperties({
      companyID: Codigo,
      companyName: Nombre,
      username: userLoginData.UserName,
    })
    appAnalytics.setScreenName('Login')
    appAnalytics.logEvent('Login', { content_type: 'Events', item_id: 'Login' })
  })
}
