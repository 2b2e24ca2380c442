import type { FeatureCollection } from 'geojson'
import { defineStore } from 'pinia'

/** The last parcel found by its reference. */
export const useGisStore = defineStore('gis', {
  state: () => ({ currentGeojsonFeature: {} as Partial<FeatureCollection> }),
  actions: {
    async fetchCurrentGeojsonFeature(url: string) {
      this.currentGeojsonFeature = await (await fetch(url)).json()
    },
  },
  // Earlier versions kept the tiles' address here too, with its key.
  persist: { pick: ['currentGeojsonFeature'] },
})
