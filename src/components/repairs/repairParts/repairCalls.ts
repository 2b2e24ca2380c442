import type { Respuesta } from '@tillora/common/respuesta'
import type { Subject } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'

export const subjectOf = (idParte: number | 'new'): Subject => `parte:${idParte}`

export const OBSERVATIONS = ['ObservacionesParte', 'ObservacionesOrden'] as const

/** Each of the two is saved by itself, also while the other one is on its way. */
export const observationsSubjectOf = (field: (typeof OBSERVATIONS)[number], idParte: number): Subject =>
  `${field}:${idParte}`

/** The options of a read that names what is missing, in place of the connection. */
export const failsWith = (text: string) => ({ tellFailure: () => BkNotification.Failure(text) })

/** The same for a read that the ERP may refuse. */
export const reasonOr = (text: string) => ({
  ...failsWith(text),
  onRefused: ({ Mensaje }: Partial<Respuesta>) => BkNotification.Failure(Mensaje || text),
})
