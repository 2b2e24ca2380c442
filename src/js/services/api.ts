import { useSettingRef } from '@tillora/settings'
import type { AxiosRequestConfig, AxiosStatic, CreateAxiosDefaults } from 'axios'
import { Log } from '@/js/common/BKDebuggingSupport'
import { IS_DEVELOPMENT, IS_WEB } from '@/js/common/constants'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { isAxiosError } from '@/js/utils/isAxiosError'

export const ApiModule = Object.freeze({
  Login: '/api/Login',
  Global: '/api/Global',
  Security: '/api/Seguridad',
  Apps: '/api/apps',
  Alerts: '/api/AlertaNotificacion',
  Common: '/api/comun',
  Production: '/api/Produccion',
  Traceability: '/api/Trazabilidad',
  Presence: '/api/Presencia',
  Commercialization: '/api/Comercializacion',
  Picking: '/api/Picking',
  Repairs: '/api/Repairs',
  Warehouse: '/api/Almacen',
  Sales: '/api/Ventas',
  Shopping: '/api/Compras',
  BusinessManagement: '/api/GestionNegocio',
  AgroCommon: '/api/AgroComun',
  Reports: '/api/Informes',
  PurchaseContracts: '/api/AppContratosCompraCampo',
  Alhondigas: '/api/Alhondigas',
} as const)

export const getProxyRoute = (realApiUrl: string) =>
  realApiUrl && `/${realApiUrl.replace(/\/$/, '').split('/').at(-1)}`

export const hostOf = (url: string) => (IS_DEVELOPMENT && IS_WEB ? getProxyRoute(url) : url)

const getHostApiERP = () => hostOf(useSettingRef('App.URLWebService').value ?? '')

const getTokenERP = () => ({
  Authorization: useAppConfigStore().getAccessTokenERP,
  'Content-Type': 'application/json',
})

let axios: AxiosStatic | undefined

/** Axios comes with the first request, so that the start does not pay for it. */
export const loadAxios = async () => (axios ??= (await import('./axios')).default)

const createClient = (from: AxiosStatic, config?: CreateAxiosDefaults) =>
  from.create({ baseURL: getHostApiERP(), headers: getTokenERP(), ...config })

/** A new client for each request, so that a change of server or user holds at once. */
export const httpClient = async (config?: CreateAxiosDefaults) => createClient(await loadAxios(), config)

/** An answer, but not from the ERP: a web server's fallback page, or the portal of a Wi-Fi. */
export class UnreadableReply extends Error {}

/** A token that is no longer valid is answered with either. So is a single operation that is forbidden. */
export const isUnauthorized = (status?: number) => status === 401 || status === 403

/** What such an answer has to wait for before it reaches its caller. */
export const unauthorizedHandlers = new Set<() => Promise<void>>()

async function passOn(error: unknown): Promise<never> {
  if (isAxiosError(error) && isUnauthorized(error.response?.status))
    for (const handle of unauthorizedHandlers) await handle()
  throw error
}

/** The body of the reply. */
export async function request<Reply>(config: AxiosRequestConfig) {
  Log({ name: config.method }, config.url) // Never the query or the body: they may hold a password or a card.
  // Without an await once axios is there: a reading's request leaves before the screen is drawn anew.
  const client = axios ? createClient(axios) : await httpClient()
  const { data } = await client.request<Reply>(config).catch(passOn)
  if (typeof data === 'string' && /^\s*</.test(data))
    throw new UnreadableReply(`${config.url}: the reply is a web page`)
  return data
}

/** For operations that answer a bare list. */
export async function asList<Row>(reply: Promise<Row[] | null>) {
  const rows = (await reply) || []
  if (!Array.isArray(rows)) throw new UnreadableReply('The reply is no list', { cause: rows })
  return rows
}

/** For deletions: an empty answer means that nothing was deleted. */
export const asDeletion = async (reply: Promise<unknown>): Promise<unknown> =>
  (await reply) || { Valor: false, Mensaje: null }

/**
 * The operations below one root. Each takes its own path, then the query, then the body.
 * A null body travels as the text "null", which is not the same as none.
 */
export function resource(root: string) {
  const send =
    (method: string) =>
    <Reply>(path: string, params?: object, data?: unknown) =>
      request<Reply>({ method, url: root + path, params, data })
  return { get: send('GET'), post: send('POST'), del: send('DELETE') }
}
