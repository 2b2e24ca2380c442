import type { Respuesta } from '@tillora/common/respuesta'
import { readonly, shallowReactive, shallowRef } from 'vue'
import { connectionText, Unsent } from '@/js/common/erp/failures'
import { t } from '@/js/i18n'
import { notifyReadingError } from '@/js/utils/notifyReadingError'

export interface ReadingOutcome {
  codigo: string
  /** `unanswered`: it may count. */
  state: 'waiting' | 'accepted' | 'refused' | 'unanswered'
  /** What was read, in words, or why it was refused. */
  detail?: string | null
}

export type Reading = ReturnType<typeof createReading>

/** The ERP's verdict may come several readings later, so it names its code. */
export const tellRefusedCode = (codigo: string, reason?: string | null) =>
  notifyReadingError(`${(reason || t('common.refusedByServer')).replace(/\.$/, '')} : ${codigo}`)

/** One code on its way from the scanner to its verdict. */
export function createReading(codigo: string) {
  const outcome = shallowReactive<ReadingOutcome>({ codigo, state: 'waiting' })
  let isUnanswered = false
  let isUnsent = false

  /** Aloud, where the ERP's parameter wants that. The first reason stands. */
  function refuse(reason?: string | null) {
    if (outcome.state === 'refused') return
    outcome.state = 'refused'
    outcome.detail = reason || t('common.refusedByServer')
    tellRefusedCode(codigo, reason)
  }

  /** A refusal stands. A lost reply does not: a reload may show that the ERP took the code. */
  function accept(detail?: string | null) {
    if (outcome.state === 'refused' && !isUnanswered) return
    outcome.state = 'accepted'
    outcome.detail = detail
  }

  return {
    codigo,
    outcome: readonly(outcome),
    accept,
    refuse,
    /** Whether it counts as refused only because its reply was lost. */
    isUnanswered: () => isUnanswered,
    /** Without a network: it changes nothing that is known of its code. */
    isUnsent: () => isUnsent,
    /** For the call that checks or books it. No preloader: the next code can be read meanwhile. */
    callOptions: {
      preloader: false as const,
      tellsByName: true as const,
      onRefused: ({ Mensaje }: Pick<Respuesta, 'Mensaje'>) => refuse(Mensaje),
      tellFailure(error?: unknown) {
        isUnanswered = outcome.state !== 'refused'
        isUnsent = error instanceof Unsent
        refuse(connectionText(error))
      },
    },
  }
}

/** For `LastReading`. The late verdict of an earlier reading is told, and never shown in a newer one's place. */
export function useLastReading() {
  const lastReading = shallowRef<ReadingOutcome | null>(null)

  /** Call it as the code arrives, before it waits for its turn. */
  function beginReading(codigo: string) {
    const reading = createReading(codigo)
    lastReading.value = reading.outcome
    return reading
  }

  return { lastReading, beginReading }
}
