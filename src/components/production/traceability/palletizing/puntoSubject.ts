import type { ConId } from '@tillora/common/entidad'
import type { Subject } from '@/composables/useErpCall'

/** Every page that works at a palletizing point shares its lock. */
export const puntoSubject = ({ Id }: ConId): Subject => `punto:${Id}`
