import { watchSession } from '@/js/common/session'
import { useConfigurationStore, type ConfigurationPart } from '@/js/stores/configuration'

const PATIENCE_MS = 10_000
const onTheirWay = new Map<ConfigurationPart, () => boolean>()

/** Unless the part has come since the sign-in, or may still come. `load` gives or throws what says that it has failed. */
export async function loadPart(part: ConfigurationPart, load: () => Promise<boolean>) {
  const store = useConfigurationStore()
  if (!store.missing.includes(part) || onTheirWay.get(part)?.()) return true

  const isSameSession = watchSession()
  const patienceEnds = Date.now() + PATIENCE_MS
  const isAwaited = () => isSameSession() && Date.now() < patienceEnds
  onTheirWay.set(part, isAwaited)
  try {
    const hasCome = await load()
    if (hasCome && isSameSession()) store.missing = store.missing.filter(each => each !== part)
    return hasCome
  } finally {
    if (onTheirWay.get(part) === isAwaited) onTheirWay.delete(part)
  }
}
