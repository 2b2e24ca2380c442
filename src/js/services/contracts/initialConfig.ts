import { webStorage } from '@tillora/common/storage/webStorage'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { useContractsStore } from '@/js/stores/contracts'
import { loadStores } from '@/js/stores/domainStores'
import { logError } from '@/js/utils/log'
import { callInitialConfig, detailOf } from './operations'

const OWN_KEYS = [
  'appConfig',
  'localSettings',
  'configurationParams',
  'movimientosDeAlmacen',
  'vuex',
  'analyticsClientId',
  'analyticsSwitchedOff',
  'maxVersion',
  'maxVersionEntities',
]

const isJson = (text: string | null) => /^\s*[[{]/.test(text ?? '')

/** The ERP chooses the names, so it must not reach what the app keeps itself: these keys, and any JSON. */
async function keep(pairs: Record<string, unknown>) {
  const ownKeys = [...OWN_KEYS, ...Object.values(await loadStores()).map(store => store.$id)]
  for (const [name, value] of Object.entries(pairs))
    if (ownKeys.includes(name) || isJson(webStorage.getItem(name)) || isJson(String(value)))
      logError(`The configuration may not set ${name}`)
    else if (value === null) webStorage.removeItem(name)
    else webStorage.setItem(name, String(value))
}

/** The ERP's reason for a failure is told at the sign-in, and not at each later try. */
export async function getInitialConfig(tellFailure = true) {
  const isSameSession = watchSession()
  const store = useContractsStore()
  webStorage.removeItem('esResponsable') // The last user's.
  store.missing = [...new Set([...store.missing, 'configuration' as const])]
  try {
    const { Valor, Tag } = await callInitialConfig()
    if (!isSameSession()) return
    if (Valor) await keep(Tag!).catch(() => logError('PROBLEMAS EN LA CONFIGURACIÓN INICIAL'))
    store.hasCome('configuration')
  } catch (error) {
    logError(error)
    const detail = detailOf(error)
    if (detail && tellFailure && isSameSession()) BkNotification.Alert(detail)
    return 'ko'
  }
}

/** Whether the user may make contracts firm. The ERP's "no" arrives as a text too. */
export const canValidate = () =>
  !['', 'false', '0', 'no', 'null'].includes((webStorage.getItem('esResponsable') ?? '').trim().toLowerCase())
