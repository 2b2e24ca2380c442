import type { InfoSheetState } from '@tillora/common/infoSheetState'
import { onScopeDispose, reactive, shallowRef } from 'vue'
import type { ReadingOutcome } from '@/components/common/reading/useLastReading'
import { connectionText } from '@/composables/useErpCall'
import { useSound } from '@/composables/useSound'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { Sounds } from '@/js/device/sound'
import { withColon } from '@/js/i18n'
import type { Text } from '../expeditionKind'
import { loadResultOf, type LoadReply } from './loadResult'

const SHOWN_MS = 1500
/** Unless a tap comes: time to look up from the scanner and read the reason. */
const FAILURE_MS = 6000

export type Outcome = ReturnType<typeof useOutcome>

/** The scanner's result sheet, with its sounds. */
export function useOutcome(text: Text, { soundsRefusals = false } = {}) {
  const sheet = reactive({
    openInformationBar: false,
    title: '',
    subtitle1: '',
    subtitle: '',
    state: 'CAUTION' as InfoSheetState,
    'onUpdate:openInformationBar': (isOpen?: boolean) => void (sheet.openInformationBar = !!isOpen),
  })
  const lastReading = shallowRef<ReadingOutcome | null>(null)
  const loadedSound = useSound(Sounds.CargaCorrecta)
  const errorSound = useSound(Sounds.ErrorCarga)
  let timer: ReturnType<typeof setTimeout> | undefined
  let messages: { message: string; at: number }[] = []
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  function show(isSuccess: boolean, message: string, hasSound: boolean) {
    if (hasSound) (isSuccess ? loadedSound : errorSound).play()
    if (isLeft) return isSuccess ? BkNotification.Toast(message) : BkNotification.Failure(message)

    // Pallets are read faster than refusals: each has its time, and what follows stands below it.
    const showsRefusals = sheet.openInformationBar && sheet.state === 'ERROR'
    if (isSuccess && showsRefusals) return void (sheet.subtitle = message)

    const now = Date.now()
    messages = showsRefusals ? messages.filter(({ at }) => now - at < FAILURE_MS) : []
    messages.push({ message, at: now })
    clearTimeout(timer)
    Object.assign(sheet, {
      openInformationBar: true,
      title: text(isSuccess ? 'common.information' : 'common.incidence'),
      subtitle1: messages.map(shown => shown.message).join('\n'),
      subtitle: '',
      state: isSuccess ? 'ENTER' : 'ERROR',
    })
    timer = setTimeout(() => (sheet.openInformationBar = false), isSuccess ? SHOWN_MS : FAILURE_MS)
  }

  const success = (message: string, { hasSound = false } = {}) => show(true, message, hasSound)
  const failure = (message: string, { hasSound = soundsRefusals } = {}) => show(false, message, hasSound)

  /** Gives the slots that were loaded. `codigo`: of the only pallet, as the ERP's reason need not name it. */
  function ofLoad(reply: LoadReply, codigo = '') {
    const { loaded = [], message } = loadResultOf(reply, text) ?? {}
    const isNamed = !codigo || message?.match(/\d{4,}/g)?.some(number => codigo.endsWith(number))
    if (message && loaded.length) success(message, { hasSound: true })
    else if (message) failure(isNamed ? message : `${withColon(codigo)} ${message}`)
    return loaded
  }

  /** Always with a sound: the pallet may be on the lorry already. */
  const noReply = (codigo: string, error?: unknown) =>
    show(false, `${withColon(codigo)} ${connectionText(error)}`, true)

  return { sheet, lastReading, success, failure, ofLoad, noReply }
}
