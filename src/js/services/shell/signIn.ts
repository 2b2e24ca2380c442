import type { Entorno, Modulo } from '@tillora/common/entorno'
import type { Respuesta } from '@tillora/common/respuesta'
import { ApiModule, httpClient, isUnauthorized, resource, UnreadableReply } from '@/js/services/api'

const login = resource(ApiModule.Login)

/** Gives the token. */
export async function callAuthenticate(username: string, password: string) {
  const token = await login.post<unknown>('/Authenticate', undefined, { username, password })
  if (typeof token !== 'string' || !token.trim()) throw new UnreadableReply('The reply is no token')
  return token
}

export const callLoginNFC = (codigo: number) =>
  login.post<Respuesta<{ Usuario?: string; Token?: string }>>('/LoginNFC', { codigo }, null)

export async function callGetUserEnvironment() {
  const entorno = await resource(ApiModule.Apps).get<Entorno | null>('/ObtenerEntornoUsuario')
  if (!entorno?.EntornoDeTrabajo) throw new UnreadableReply('The reply has no work environment')
  return entorno
}

/** Asks for what every user may read, so that a refusal can only be about the token. */
export const callIsTokenRefused = () =>
  httpClient()
    .then(client => client.get(`${ApiModule.Apps}/ObtenerEntornoUsuario`, { validateStatus: isUnauthorized }))
    .then(
      () => true,
      () => false,
    )

export async function callProcessesAccessibility(query: {
  applicationType: number
  language?: string | null
}) {
  const modulos = await resource(ApiModule.Security).post<Modulo[] | null>(
    '/ObtenerProcesosAccesibles',
    {
      tipoAplicacionCliente: query.applicationType,
      idioma: query.language,
    },
    null,
  )
  return Array.isArray(modulos) ? modulos : []
}
