import L from 'leaflet'
import '@geoman-io/leaflet-geoman-free'
import type { Outline } from '@tillora/common/contracts/entities'
import area from '@turf/area'
import type { Feature, FeatureCollection, GeoJsonProperties } from 'geojson'
import { ref } from 'vue'
import { locale } from '@/js/i18n'
import { useGisEditorStore } from '@/js/stores/gisEditor'
import type { LocationTree } from './locations'
import { ringsOf } from './outline'

export interface EditingOptions {
  treeLocations: LocationTree
  /** The saved outlines are locked, and what is drawn is a sector of them. */
  disabledEditParcel: boolean
  disabledEditSector: boolean
  /** Off: the saved sectors show, and editing comes before drawing. */
  createSector: boolean
}

const HECTARE_TO_M2 = 10_000
const SECTOR = { weight: 3, fillOpacity: 0.7 }
const PARCEL = { weight: 3, fillOpacity: 0.2 }
const NO_OTHER_TOOLS = {
  position: 'topright',
  drawCircle: false,
  drawRectangle: false,
  drawPolyline: false,
  drawMarker: false,
  drawCircleMarker: false,
  drawText: false,
  dragMode: false,
  cutPolygon: false,
  rotateMode: false,
} as const

export const polygonOf = (outline: Outline | Partial<FeatureCollection>, options?: L.PolylineOptions) =>
  L.polygon(L.GeoJSON.coordsToLatLngs(ringsOf(outline) ?? [], 1), options)

/** A shape made or changed by hand, as the register would give it. */
function featureOf(polygon: L.Polygon, properties?: GeoJsonProperties): Feature {
  const coordinates = [ringsOf({ features: [polygon.toGeoJSON(8)] }) ?? []]
  const geometry = { type: 'MultiPolygon' as const, coordinates }
  return { type: 'Feature', properties: { ...properties, dn_surface: Math.round(area(geometry)) }, geometry }
}

/** The outlines on the map and their toolbar. The one that was made, changed or taken last is the one to save. */
export function editOutlines(map: L.Map, options: EditingOptions) {
  const editor = useGisEditorStore()
  const hasParcel = ref(false)
  let recorded: L.Polygon | undefined

  const showTools = (form: 'draw' | 'edit') =>
    map.pm.addControls({
      ...NO_OTHER_TOOLS,
      drawPolygon: form === 'draw',
      // A saved outline can be reshaped at once.
      editMode: (map.pm.getGeomanLayers() as L.Polygon[]).some(({ pm }) => pm.getOptions().allowEditing),
      removalMode: form === 'edit',
    })

  /** Once there is one to save, any other is dashed and empty. */
  function setRecorded(polygon?: L.Polygon) {
    recorded = polygon
    const style = options.disabledEditParcel ? SECTOR : PARCEL
    for (const one of map.pm.getGeomanLayers() as L.Polygon[]) {
      const isLeft = polygon && one !== polygon
      one.setStyle({ ...style, ...(isLeft && { fillOpacity: 0 }), dashArray: isLeft ? '8 8' : '' })
    }
  }

  function record(polygon: L.Polygon, features: Feature[]) {
    const { lat, lng } = polygon.getBounds().getCenter()
    setRecorded(polygon)
    editor.setLocation({ area: area(polygon.toGeoJSON()) / HECTARE_TO_M2, centroide: { lat, lng }, features })
  }

  function onRemoved(polygon: L.Polygon) {
    // Taking away the old outline must not undo the new one.
    if (recorded && recorded !== polygon) return
    setRecorded(undefined)
    editor.resetAll()
    // After this tap has ended, or it would ask the register for the parcel below.
    setTimeout(() => {
      map.pm.disableGlobalRemovalMode()
      showTools('draw')
    })
  }

  const follow = (polygon: L.Polygon, properties?: GeoJsonProperties) =>
    polygon
      .on('pm:edit', () => record(polygon, [featureOf(polygon, properties)]))
      .on('pm:remove', () => onRemoved(polygon))

  for (const { geo_feature, children = [] } of options.treeLocations.flatMap(node => node.children)) {
    const parcel = polygonOf(geo_feature, { pmIgnore: options.disabledEditParcel }).addTo(map)
    follow(parcel, geo_feature.features?.[0]?.properties)
    for (const sector of options.createSector ? [] : children)
      polygonOf(sector.geo_feature, { ...SECTOR, pmIgnore: options.disabledEditSector }).addTo(map)
  }

  map.pm.setLang(locale.value.slice(0, 2) as 'es')
  showTools(options.createSector || !options.treeLocations.length ? 'draw' : 'edit')
  map.on('pm:create', ({ layer }) => {
    const polygon = follow(layer as L.Polygon)
    showTools('edit')
    record(polygon, [featureOf(polygon)])
  })

  return {
    hasParcel,
    isDrawing: () =>
      map.pm.globalDrawModeEnabled() || map.pm.globalEditModeEnabled() || map.pm.globalRemovalModeEnabled(),

    /** A parcel is saved as the register has it, and so is not offered for reshaping. */
    takeParcel(features: Feature[]) {
      const polygon = polygonOf({ features }).addTo(map)
      polygon.pm.setOptions({ allowEditing: false })
      polygon.on('pm:remove', () => {
        hasParcel.value = false
        onRemoved(polygon)
      })
      hasParcel.value = true
      showTools('edit')
      record(polygon, features)
    },
  }
}
