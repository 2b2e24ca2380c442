import { GOOGLE_MAPS_API_KEY } from '@/js/common/constants'
import { readDeployment } from '@/js/services/deployment'

export interface Corner {
  lat: number
  lng: number
}

export interface Extent {
  southWest: Corner
  northEast: Corner
}

/** The parts of a parcel's reference in the register, in their order. */
export const REFERENCE_PARTS = [
  'provincia',
  'municipio',
  'agregado',
  'zona',
  'poligono',
  'parcela',
  'recinto',
] as const

export type Reference = Record<(typeof REFERENCE_PARTS)[number], string>

const AROUND_A_TAP = 0.00000002

const pair = ({ lng, lat }: Corner) => `${lng}%20${lat}`

/** The queries are written by hand: the service takes "%20" for a blank and a bare comma, and nothing else. */
export function gisService(base: string) {
  const addresses = {
    getGeoServer: () => `${base}/gisw/ws`,
    getGeoServerRasterDates: () => `${base}/gisw/ws/get_raster_dates/`,
    getGeoServerPort: () => `${base}/geoserver`,
    getGeoServerSigpacMap: () => `${base}/gisw/ws/getmap/`,
    getGeoServerFeatureInfo: () => `${base}/gisw/ws/getfeatureinfo/`,
    getGeoServerTemperatureHistogram: () => `${base}/gisw/ws/get_raster_stats/`,
  }
  return {
    ...addresses,

    mapImageUrl: ({ southWest, northEast }: Extent, width: number, height: number) =>
      `${addresses.getGeoServerSigpacMap()}?LowerCorner=${pair(southWest)}&UpperCorner=${pair(northEast)}` +
      `&width=${width}&height=${height}`,

    featureInfoUrl: ({ southWest, northEast }: Extent, { lng, lat }: Corner) =>
      `${addresses.getGeoServerFeatureInfo()}?LowerCorner=${pair(southWest)}%20&UpperCorner=${pair(northEast)}%20` +
      `&bboxgetfeatureinfo=${[lng - AROUND_A_TAP, lat - AROUND_A_TAP, lng + AROUND_A_TAP, lat + AROUND_A_TAP]}`,

    /** Only digits go into the filter, which the service runs as a query. */
    referenceUrl(reference: Reference) {
      const conditions = REFERENCE_PARTS.map(part => `${part}=${reference[part].replace(/\D/g, '')}`)
      return `${addresses.getGeoServer()}/sigpac_ref/?cql_filter=(${conditions.join('%20and%20')})`
    },
  }
}

export type GisService = ReturnType<typeof gisService>

/** Read anew for every map, never stored: a new key must reach the device. */
export async function readGisSettings() {
  const { url, siteUrl, tileUrl, tileKey = GOOGLE_MAPS_API_KEY } = (await readDeployment()).gis ?? {}
  return {
    service: url ? gisService(url.replace(/\/$/, '')) : undefined,
    siteUrl,
    googleHybrid: tileUrl && {
      route: `${tileUrl}/vt/lyrs=s,h&x={x}&y={y}&z={z}&apikey=${encodeURIComponent(tileKey)}`,
      type: 'Google',
      properties: { maxZoom: 19, subdomains: ['mt0', 'mt1', 'mt2', 'mt3'] },
    },
  }
}

export type GisSettings = Awaited<ReturnType<typeof readGisSettings>>
