import type { ConfiguracionDistribucionAPP } from '@tillora/common/distribucion'
import type { Respuesta } from '@tillora/common/respuesta'
import { useSettingRef } from '@tillora/settings'
import { ApiModule, hostOf, request, resource } from '@/js/services/api'
import { readDeployment } from '@/js/services/deployment'

const { get, post } = resource(ApiModule.Apps)

/** A data URL. */
export const CallObtenerLogoCliente = () => get<string | null>('/ObtenerLogoCliente')

/** `Valor` is true when a newer version is published. */
export const callCheckAppUpdate = (nombreAPP: string, versionInstalada: string) =>
  get<Respuesta<never, ConfiguracionDistribucionAPP | null>>('/ComprobarNuevaActualicionApp', {
    nombreAPP,
    versionInstalada,
  })

/** Only the stand-in answers it. */
export const callIsStandIn = () => get<boolean>('/EsErpDePrueba')

export const callValidateInternalCredentials = (credentials: { username: string; password: string }) =>
  post<Respuesta>('/ValidateInternalCredentials', credentials, null)

interface InfoApp {
  Table1?: { 'Server Name': string; 'Database Name': string }[]
}

/** Asks any server, not only the configured one. Null when the deployment names no credentials for it. */
export async function callInfoApp(hostApiERP: string) {
  const { username, password } = (await readDeployment()).databaseInfo ?? {}
  if (!username || !password) return null

  const isOwnServer = hostApiERP === useSettingRef('App.URLWebService').value
  return request<InfoApp>({
    baseURL: hostOf(hostApiERP),
    url: `${ApiModule.Apps}/InfoApp`,
    headers: { username, password, ...(!isOwnServer && { Authorization: '' }) },
  })
}
