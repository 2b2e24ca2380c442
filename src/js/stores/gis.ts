import { defineStore } from 'pinia'
import { GOOGLE_MAPS_API_KEY } from '@/js/common/constants'

/** The layers of the parcel map. */
export const useGisStore = defineStore('gis', {
  state: () => ({
    googleHybrid: {
      route: `https://{s}.google.com/vt/lyrs=s,h&x={x}&y={y}&z={z}&apikey=${GOOGLE_MAPS_API_KEY}`,
      type: 'Google',
      properties: { maxZoom: 19, subdomains: ['mt0', 'mt1', 'mt2', 'mt3'] },
    },
    currentGeojsonFeature: {},
    currentLayersMap: [] as unknown[],
    currentOverlayLayer: '',
    currentIndexes: {},
    currentGraphicLayer: {},
    currentInitIntervalDates: {},
    currentEndIntervalDates: {},
    datesList: [] as unknown[],
    featureInfo: {},
    histogram: null as object | null,
    timelineIndexes: null as object | null,
  }),
  persist: true,
})
