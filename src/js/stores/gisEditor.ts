import type { Feature, FeatureCollection } from 'geojson'
import { defineStore } from 'pinia'

interface Location {
  /** In hectares. */
  area: number
  centroide: { lat: number; lng: number }
  /** The outline that this was read for: the reply held by now may be of another parcel. */
  features: Feature[]
}

/** The parcel being edited on the map. */
export const useGisEditorStore = defineStore('gisEditor', {
  state: () => ({
    area: 0,
    centroide: null as Location['centroide'] | null,
    currentGeoFeature: {
      type: 'FeatureCollection',
      features: [{ type: 'Feature', properties: {}, geometry: { type: 'Polygon', coordinates: [] } }],
    } as FeatureCollection | null,
    featureInfoSigpac: {} as Partial<FeatureCollection> | null,
    /** The address that gave the register's last picture, after redirects. */
    sigpacMap: '',
  }),
  getters: {
    viewCentroide: state => state.centroide ?? { lat: 0, lng: 0 },
  },
  actions: {
    setLocation({ area, centroide, features }: Location) {
      this.area = area
      this.centroide = centroide
      this.currentGeoFeature = { type: 'FeatureCollection', features }
    },
    resetAll() {
      this.area = 0
      this.centroide = this.currentGeoFeature = this.featureInfoSigpac = null
    },
    async fetchFeatureInfoSigpac(url: string) {
      this.featureInfoSigpac = await (await fetch(url)).json()
    },
    async fetchSigpacMap(url: string) {
      this.sigpacMap = (await fetch(url)).url
    },
  },
  persist: true,
})
