/*
 * Puts the map provider's script into the page when it is first needed and hands out the `maps`
 * object that it leaves on `window`. A provider already in the page is given at once. Else the
 * deployment's settings name the script and may name the key, for which the constant stands in.
 * Only the parts of the provider that are typed here can be used.
 */
import { GOOGLE_MAPS_API_KEY } from '@/js/common/constants'
import { readDeployment } from '@/js/services/deployment'

interface Point {
  lat: number
  lng: number
}

export interface RoadMap {
  setCenter(location: unknown): void
}

export interface PlacesService {
  textSearch(
    request: { query: string },
    answer: (places: { geometry?: { location?: unknown } }[] | null, status: string) => void,
  ): void
}

/** What the app uses of the provider's script. */
export interface MapProvider {
  Map: new (area: HTMLElement, options: { center: Point; zoom: number; mapTypeId: 'roadmap' }) => RoadMap
  Marker: new (options: { position: Point; map: RoadMap }) => unknown
  places: { PlacesService: new (map: RoadMap) => PlacesService }
}

const providerInPage = () => (window as { google?: { maps?: MapProvider } }).google?.maps

async function addScript() {
  const { scriptUrl, apiKey = GOOGLE_MAPS_API_KEY } = (await readDeployment()).map ?? {}
  if (!scriptUrl) throw new Error('The deployment names no map script')
  const url = new URL(scriptUrl, location.href)
  url.searchParams.set('key', apiKey)
  url.searchParams.set('libraries', 'places')

  const script = Object.assign(document.createElement('script'), { src: url.href })
  await new Promise(ended => {
    // Load and error both end the wait, since what counts is whether the provider is there
    // afterwards: a script that loads without setting it has failed too.
    script.onload = script.onerror = ended
    document.head.append(script)
  })
  const provider = providerInPage()
  if (provider) return provider
  // Each try appends a tag of its own, so the failed one goes.
  script.remove()
  throw new Error('The map script cannot be loaded')
}

/**
 * Set only while a load runs. After a success the page itself holds the provider.
 */
let loading: Promise<MapProvider> | undefined

/** Views that start meanwhile share the load. After a failure the next one tries again. */
export const loadMapProvider = async () =>
  providerInPage() ?? (loading ??= addScript().finally(() => (loading = undefined)))
