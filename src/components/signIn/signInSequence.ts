import { TipoAplicacionCliente } from '@tillora/common/enums'
import { useSettingRef } from '@tillora/settings'
import { useErpReads } from '@/composables/useErpReads'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { withTextsAndIcons } from '@/js/common/textsAndIcons'
import { t } from '@/js/i18n'
import { callGetUserEnvironment, callProcessesAccessibility } from '@/js/services/shell/signIn'
import { isSameUser, useAppConfigStore } from '@/js/stores/appConfig'
import { dropUserWork } from './dropUserWork'

export interface Authenticated {
  userName: string
  token: string
}

async function getUserEnviroment() {
  const store = useAppConfigStore()
  const entorno = await useErpReads().read(callGetUserEnvironment, {
    preloader: t('login.info.loadingUserEnvironment'),
    tellFailure() {
      store.userEnviroment = null
      BkNotification.Failure(t('login.info.errorLoadingUserEnvironment'))
    },
  })
  if (entorno) store.userEnviroment = entorno
  return !!entorno
}

async function getUserAccesibility() {
  const store = useAppConfigStore()
  const query = {
    applicationType: TipoAplicacionCliente.TilloraApp,
    language: useSettingRef('App.Idioma').value?.Code,
  }
  const modulos = await useErpReads().read(() => callProcessesAccessibility(query), {
    preloader: t('login.info.loadingUserAccessibility'),
    tellFailure() {
      store.userAccesivility = []
      BkNotification.Failure(t('login.info.errorLoadingUserAccessibility'))
    },
  })
  if (modulos) store.userAccesivility = modulos
  return !!modulos
}

const initializeUserSession = async () => (await getUserEnviroment()) && (await getUserAccesibility())

/** Each user switches it off for themselves alone: without it, pallets are dumped by being read. */
function changeQuestionBeforeDump(lastUser: string, userName: string) {
  const asks = useSettingRef('Volcado.ConfirmacionAntesDeVolcar')
  const unasked = useSettingRef('Volcado.UsuariosSinConfirmacion')
  const others = unasked.value.filter(user => !isSameUser(user, lastUser))
  unasked.value = asks.value ? others : [...others, lastUser]
  asks.value = !unasked.value.some(user => isSameUser(user, userName))
}

/** A lost token leaves its user's work on the device. False when another's stays there. */
async function dropWorkOfOthers(userName: string) {
  const lastUser = useAppConfigStore().userLoginData?.UserName
  if (!lastUser || isSameUser(lastUser, userName)) return true
  const preloader = t('login.info.signingIn')
  const work = await useErpReads().read(
    withTextsAndIcons(() => import('@/composables/session/userWork')),
    { preloader },
  )
  if (!work || !(await work.mayDropUserWork()) || !(await dropUserWork(preloader))) return false
  changeQuestionBeforeDump(lastUser, userName)
  return true
}

/** Goes on when the sign-in view has gone. A newer attempt or a sign-out ends it, as they end any call. */
export async function handleAuthenticationSuccess({ userName, token }: Authenticated) {
  const store = useAppConfigStore()
  if (!(await dropWorkOfOthers(userName))) return
  store.accessTokenERP = token
  store.userLoginData = { UserName: userName, loginDate: new Date() }
  if (!(await initializeUserSession())) return

  // Fetched first: without it the user would work on with the parameters' defaults.
  const session = await useErpReads().read(() => import('./prepareSession'), {
    preloader: t('login.info.signingIn'),
  })
  if (!session) return
  store.loginNeeded = false
  store.firstStartDateApp = new Date()
  await session.prepareSession()
}
