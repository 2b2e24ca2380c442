/*
 * Wraps outlines into the tree that the map editor draws, each with its first vertex as position.
 */
import type { Outline } from '@tillora/common/contracts/entities'
import type { Position } from '@/js/device/geolocation'
import { ringsOf } from './outline'

export interface MapLocation {
  /** The outline's first vertex. */
  coordinates: Position
  geo_feature: Outline
  /** The sectors inside the outline. */
  children?: { geo_feature: Outline }[]
}

export type LocationTree = { children: MapLocation[] }[]

export function parseLocations(outlines: Outline[]): LocationTree {
  const children = outlines.flatMap(geo_feature => {
    // GeoJSON puts longitude first. An outline without rings yields no latitude and is dropped.
    const [longitude, latitude] = ringsOf(geo_feature)?.[0]?.[0] ?? []
    return latitude === undefined ? [] : { coordinates: { latitude, longitude: longitude! }, geo_feature }
  })
  // An empty tree makes `editOutlines` start with drawing.
  return children.length ? [{ children }] : []
}
