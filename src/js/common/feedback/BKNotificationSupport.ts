import { watch } from 'vue'
import { t } from '@/js/i18n'
import { answerDialog, isWaiting, openDialog, shownDialog, type Dialog } from './dialogs'
import { closeFailure, openToast } from './toasts'

export const LOADING = 'Cargando datos...'
export const CANCELLED = 'Proceso cancelado.'
export const NOT_CANCELLABLE = 'No es posible cancelar el proceso.'

type Text = string | null | undefined

/** For each character 60 ms, as subtitles reckon. */
const timeToRead = (text: Text) => Math.max(2000, (text?.length ?? 0) * 60)

const isAlerted = (text: string) => isWaiting(dialog => dialog.kind === 'alert' && dialog.text === text)

/** All show text, never markup: server messages and scanned codes are outside input. */
export const BkNotification = {
  Toast(message: Text, time = timeToRead(message)) {
    if (message) openToast(message, time)
  },

  /** The toast for whatever was refused or went wrong, a tap before its time too. */
  Failure(message: Text, time = timeToRead(message)) {
    if (message && !isAlerted(message)) openToast(message, time, { isFailure: true })
  },

  /** Several calls that fail for one reason give one alert, and no toast beside it. */
  Alert(message: Text, title?: string) {
    const text = message ?? ''
    if (isAlerted(text)) return
    closeFailure(text)
    openDialog({ kind: 'alert', text, title, buttons: [{ text: t('common.accept'), look: 'main' }] })
  },
}

/**
 * Gives the function that closes it. The back key closes it too, and does not stop the work. "Stop waiting", which
 * it offers after a while, answers 0.
 */
export const openPreloader = (
  text = LOADING,
  onClosed?: (button?: number) => void,
  options?: Pick<Dialog, 'makesWay'>,
) => openDialog({ kind: 'preloader', text, onAnswer: onClosed, ...options })

/** The index of the button chosen, or undefined after the back key, or once `pointless` has come true. */
export const askDialog = (question: Omit<Dialog, 'kind' | 'onAnswer'>, pointless?: () => boolean) =>
  new Promise<number | undefined>(resolve => {
    const close = openDialog({ ...question, kind: 'question', onAnswer: answer })
    const stop = pointless && watch(pointless, isPointless => isPointless && answer())
    function answer(button?: number) {
      stop?.()
      close()
      resolve(button)
    }
  })

/** For values that go into a question's `markup`. */
export const escapeMarkup = (value: unknown) =>
  String(value ?? '').replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`)

// Preloaders as switches, for work outside a screen. Screens get theirs from `useErpCall`.

const switchedOn: (() => void)[] = []

export const BkDialog = {
  Preloader(show: boolean, text?: string, allowCancel = false, textProcessCanceled = CANCELLED) {
    if (show)
      switchedOn.push(openPreloader(text, () => allowCancel && BkNotification.Toast(textProcessCanceled)))
    else for (const close of switchedOn.splice(0)) close()
  },
}

let closeQX: (() => void) | undefined

export function PreloaderQX(estado: boolean, permitirCancelar = false, texto?: Text, textoCancelado?: Text) {
  closeQX?.()
  if (!estado) return
  if (shownDialog.value?.kind === 'alert') answerDialog()
  const backText = textoCancelado ?? (permitirCancelar ? CANCELLED : NOT_CANCELLABLE)
  closeQX = openPreloader(texto ?? LOADING, () => BkNotification.Toast(backText))
}
