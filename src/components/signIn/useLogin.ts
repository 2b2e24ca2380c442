import { cargaDe } from '@tillora/common/respuesta'
import { ref } from 'vue'
import { useErpReads } from '@/composables/useErpReads'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { answerDialog, shownDialog } from '@/js/common/feedback/dialogs'
import { endSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { callLoginNFC } from '@/js/services/shell/signIn'
import type { Authenticated } from './signInSequence'

/** Gives the token, or nothing once it has told the user why. */
export type LoginEndPoint = (userName: string, password: string) => Promise<string | undefined>

/** One attempt at a time. One whose preloader the user has closed gives way to the next. */
function beginAttempt() {
  if (shownDialog.value?.kind === 'alert') answerDialog()
  if (shownDialog.value) return false
  endSession()
  return true
}

async function userOfCard(card: number): Promise<Authenticated> {
  const carga = cargaDe(await callLoginNFC(card)) // Its `Valor` says nothing; a refusal has no token.
  if (!carga?.Usuario || !carga.Token) throw new Error('The card was refused')
  return { userName: carga.Usuario, token: carga.Token }
}

export function useLogin(
  form: { endPointForLogin: LoginEndPoint; preloaderDialogMessage?: string },
  onSuccess: (user: Authenticated) => void,
) {
  const { read } = useErpReads()
  const userName = ref('')
  const password = ref('')

  async function signInByPassword() {
    if (!beginAttempt()) return
    const typedName = userName.value.trim() // The keyboard goes on working under the preloader.
    const token = await read(() => form.endPointForLogin(typedName, password.value), {
      preloader: form.preloaderDialogMessage ?? t('login.info.signingIn'),
    })
    if (token) onSuccess({ userName: typedName, token })
  }

  async function signInByCard(card: number) {
    if (!beginAttempt()) return
    userName.value = password.value = ''
    const user = await read(() => userOfCard(card), {
      preloader: t('login.info.validatingCard'),
      tellFailure: () =>
        BkNotification.Alert(t('login.info.notPossibleToSignIn'), t('login.info.couldNotSignInWithCard')),
    })
    if (user) onSuccess(user)
  }

  return { userName, password, signInByPassword, signInByCard }
}
