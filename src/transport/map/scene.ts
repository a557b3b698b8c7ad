import { type LoosePoint, validPoint } from '../points'
import type { LatLng } from '../records'
import { routeLineFeature } from './routeLines'

export type MapCameraView = 'route' | 'driver' | 'destination'

export interface MapContents {
  view?: MapCameraView
  fromCoords?: LoosePoint
  toCoords?: LoosePoint
  driverCoords?: LoosePoint
  /** Any GeoJSON that holds a line, or its text. */
  routeGeometry?: unknown
  pickEnabled?: boolean
  pickedCoords?: LoosePoint
  /** Where the map opens while it has nothing to show. */
  near?: LatLng
}

const CARACAS = { lat: 10.4806, lng: -66.9036 }

/** The corners of the box around some points, each as [longitude, latitude]. */
export function pointBounds(points: LoosePoint[]): Record<'sw' | 'ne', [number, number]> | null {
  const valid = points.flatMap((point) => validPoint(point) ?? [])
  if (valid.length === 0) return null
  const [lngs, lats] = [valid.map(({ lng }) => lng), valid.map(({ lat }) => lat)]
  return { sw: [Math.min(...lngs), Math.min(...lats)], ne: [Math.max(...lngs), Math.max(...lats)] }
}

/** What a map shows and where it looks, computed without the renderer. */
export function sceneOf({ view, routeGeometry, pickEnabled, near, ...points }: MapContents) {
  const markers = {
    from: validPoint(points.fromCoords),
    to: validPoint(points.toCoords),
    driver: validPoint(points.driverCoords),
    picked: validPoint(points.pickedCoords),
  }
  const { from, to, driver, picked } = markers
  const route = routeLineFeature(routeGeometry, from, to)
  const inView = {
    route: route?.geometry.coordinates.map(([lng, lat]) => ({ lat, lng })) ?? [],
    driver: [driver],
    destination: [to],
  }
  const bounds =
    pointBounds(view ? inView[view] : []) ??
    pointBounds(pickEnabled ? [picked] : []) ??
    pointBounds(Object.values(markers))
  const centre: LatLng = picked ?? driver ?? from ?? to ?? near ?? CARACAS
  return { markers, route, bounds, centre }
}

export type Scene = ReturnType<typeof sceneOf>
