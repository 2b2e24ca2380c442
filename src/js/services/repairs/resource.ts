import type { Respuesta } from '@tillora/common/respuesta'
import { ApiModule, resource } from '@/js/services/api'

const repairs = resource(ApiModule.Repairs)

export const { get } = repairs

/** All in the body: a signature is too long for a query. */
export const post = <Reply = Respuesta>(path: string, body: object) => repairs.post<Reply>(path, {}, body)
