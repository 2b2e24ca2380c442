import type { Respuesta } from '@tillora/common/respuesta'
import { toastConnectionFailed, type Subject } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'

export const subjectOf = (idParte: number | 'new'): Subject => `parte:${idParte}`

export const OBSERVATIONS = ['ObservacionesParte', 'ObservacionesOrden'] as const

/** Each of the two is saved by itself, also while the other one is on its way. */
export const observationsSubjectOf = (field: (typeof OBSERVATIONS)[number], idParte: number): Subject =>
  `${field}:${idParte}`

/** For a read that toasts one text of its own, whatever has gone wrong. */
export function failsWith(text: string) {
  const tell = () => BkNotification.Failure(text)
  return { tellFailure: tell, onRefused: tell }
}

/** The same, but a refusal toasts the ERP's reason where it gives one. */
export const reasonOr = (text: string) => ({
  ...failsWith(text),
  onRefused: ({ Mensaje }: Partial<Respuesta>) => BkNotification.Failure(Mensaje || text),
})

/** For a write. Without an answer nobody knows that it was not done. */
export const refusedWith = (text: string) => ({ ...reasonOr(text), tellFailure: toastConnectionFailed })
