import type { Outline } from '@tillora/common/contracts/entities'
import type { FeatureCollection, Position } from 'geojson'
import { deepToRaw } from '@/js/utils/deepToRaw'

const depthOf = (value: unknown): number => (Array.isArray(value) ? 1 + depthOf(value[0]) : 0)

/** The rings of the first feature's first polygon, however deep its type or its owner nests them. */
export function ringsOf(collection?: Outline | Partial<FeatureCollection> | null) {
  const geometry = collection?.features?.[0]?.geometry
  const coordinates: unknown = geometry && 'coordinates' in geometry && geometry.coordinates
  const rings = depthOf(coordinates) === 4 ? (coordinates as unknown[])[0] : coordinates
  return depthOf(rings) === 3 ? (rings as Position[][]) : undefined
}

/** A parcel as a field holds it, and its whole square metres. Undefined for one without a shape. */
export function outlineOf(parcel: FeatureCollection) {
  const outline = deepToRaw(parcel) as Outline
  const rings = ringsOf(outline)
  const feature = outline.features?.[0]
  if (!rings || !feature) return
  feature.geometry.coordinates = rings
  return { outline, surface: parseInt(String(feature.properties?.dn_surface), 10) || undefined }
}
