import { defineStore } from 'pinia'

/** The parcel being edited on the map. */
export const useGisEditorStore = defineStore('gisEditor', {
  state: () => ({
    /** In hectares. */
    area: 0,
    centroide: null as { lat: number; lng: number } | null,
    currentGeoFeature: {
      type: 'FeatureCollection',
      features: [{ type: 'Feature', properties: {}, geometry: { type: 'Polygon', coordinates: [] } }],
    } as object | null,
    featureInfoSigpac: {} as object | null,
    sigpacMap: '' as object | string,
  }),
  persist: true,
})
