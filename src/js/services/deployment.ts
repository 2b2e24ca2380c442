import { loadAxios } from './api'

/** What an installation may put in `public/deployment.json`, which is kept out of the repository. */
interface Deployment {
  databaseInfo?: { username?: string; password?: string }
  /** The map provider's script. Without `apiKey`, the key of the build holds. */
  map?: { scriptUrl?: string; apiKey?: string }
  /**
   * The parcel map: the register's service, its maker's site, and the host of the satellite tiles, in which "{s}"
   * stands for a subdomain. Without `tileKey`, the key of the build holds.
   */
  gis?: { url?: string; siteUrl?: string; tileUrl?: string; tileKey?: string }
  /** Where a tablet posts its usage reports. Without it, none is sent. */
  analytics?: { url?: string }
}

export async function readDeployment(): Promise<Deployment> {
  const axios = await loadAxios()
  const reply = await axios.get<Deployment | null>('/deployment.json').catch(() => undefined)
  return reply?.data ?? {}
}
