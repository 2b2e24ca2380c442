import type { Respuesta } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { ApiModule, resource } from '@/js/services/api'

export const callCreateArticleSerialNumber = (container: Partial<UnidadContenedora>) =>
  resource(ApiModule.Common).post<Respuesta>('/CreateArticleSerialNumber', {}, container)
