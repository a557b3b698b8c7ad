/*
 * Draws a scene with MapLibre (markers, a route line and the camera) and reports taps as points.
 * `show` compares a scene with the last one and applies the difference: markers go on at once, but
 * the route has to wait for a style, so `style.load` draws it too. If the streets fail before any
 * style has loaded, an empty style with a grid behind it takes their place, and the owner is told.
 */
import { type GeoJSONSource, Map as Renderer, Marker, setWorkerUrl } from 'maplibre-gl'
import 'maplibre-gl/dist/maplibre-gl.css'
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url'
import { logFailure } from '@/core/net/failures'
import type { LatLng } from '../records'
import { resolveMapStyleUrl } from './mapStyle'
import { MARKERS, type MarkerKind } from './markers'
import type { Scene } from './scene'

setWorkerUrl(workerUrl)

const STREETS = resolveMapStyleUrl()
/**
 * An empty style still fires `style.load`, without which no route would be drawn.
 */
const plainStyle = () => ({ version: 8 as const, sources: {}, layers: [] })
const ROUTE_SOURCE = 'tq-transport-route'
const ROUTE_LAYER = 'tq-transport-route-line'
const TOWN_ZOOM = 13
const STREET_ZOOM = 15
/** Wider on the right, where the zoom buttons hide markers. */
const PADDING = { top: 40, right: 72, bottom: 40, left: 40 }

/**
 * A tap on the dot goes through to the map, as it takes no pointer events. With `content-box` the
 * border adds to the width: 12 + 2 × 2 = 16 pixels.
 */
function newMarker(kind: MarkerKind): Marker {
  const element = document.createElement('div')
  element.role = 'img'
  element.ariaLabel = MARKERS[kind].name
  element.style.cssText = `box-sizing: content-box; width: 12px; height: 12px; border-radius: 50%;
    background: ${MARKERS[kind].color}; border: 2px solid rgba(15, 23, 42, 0.9);
    box-shadow: 0 0 0 2px rgba(255, 255, 255, 0.35); pointer-events: none`
  return new Marker({ element })
}

/** The renderer behind `MapView`. Without WebGL its constructor throws. */
export class TripMap {
  private readonly map: Renderer
  private readonly markers = new Map<MarkerKind, Marker>()
  private scene?: Scene
  /**
   * Sources and layers can be added only once this is true.
   */
  private hasStyle = false

  constructor(
    container: HTMLElement,
    center: LatLng,
    events: { onTap: (point: LatLng) => void; onStreetsMissing: () => void },
  ) {
    let isPlain = !STREETS
    this.map = new Renderer({
      container,
      center,
      zoom: TOWN_ZOOM,
      style: STREETS || plainStyle(),
      attributionControl: false,
      // The map can't be turned: it has no compass to find north again.
      dragRotate: false,
      touchPitch: false,
      locale: { 'Map.Title': 'Mapa' },
    })
    this.map.touchZoomRotate.disableRotation()
    this.map.on('click', ({ lngLat }) => {
      // After a pan around the world the longitude can leave its range; `wrap` turns 190 into
      // -170.
      const { lat, lng } = lngLat.wrap()
      // Six decimals are exact to a hand's width.
      events.onTap({ lat: Number(lat.toFixed(6)), lng: Number(lng.toFixed(6)) })
    })
    this.map.on('style.load', () => {
      this.hasStyle = true
      if (isPlain) this.drawGrid()
      this.drawRoute()
    })
    this.map.on('error', ({ error }) => {
      logFailure('Map:', error)
      // An error after the style has loaded, such as a missing tile, is only logged: the streets
      // stay.
      if (this.hasStyle || isPlain) return
      // Set before the style changes, so that its load draws the grid and a further error doesn't
      // switch again.
      isPlain = true
      this.map.setStyle(plainStyle(), { diff: false })
      events.onStreetsMissing()
    })
  }

  /** While the scene is the same, the camera stays where the user left it. */
  show(scene: Scene): void {
    const before = this.scene
    // Compared by content: a new object with equal values moves nothing.
    if (JSON.stringify(scene) === JSON.stringify(before)) return
    this.scene = scene
    // Goes through all the kinds, so that a marker whose point is now null is taken off.
    for (const kind of Object.keys(MARKERS) as MarkerKind[]) this.mark(kind, scene.markers[kind])
    // A driver who moves changes the scene but not the route, so the line isn't loaded again.
    if (JSON.stringify(scene.route) !== JSON.stringify(before?.route)) this.drawRoute()
    this.frame(scene)
  }

  zoomBy(steps: number): void {
    this.map.zoomTo(this.map.getZoom() + steps)
  }

  remove(): void {
    try {
      this.map.remove()
    } catch (error) {
      logFailure('Map:', error)
    }
  }

  private mark(kind: MarkerKind, point: LatLng | null): void {
    const marker = this.markers.get(kind)
    if (!point) {
      marker?.remove()
      this.markers.delete(kind)
    } else if (marker) marker.setLngLat(point)
    else this.markers.set(kind, newMarker(kind).setLngLat(point).addTo(this.map))
  }

  /** Draws a grid in place of missing streets, so that one sees the map move. */
  private drawGrid(): void {
    const { style } = this.map.getContainer()
    // The grid is a background of the container, which doesn't move with the map. This fixed place
    // on earth shows how far to shift it.
    const anchor = this.map.getCenter()
    const lines = 'var(--color-line) 1px, transparent 0'
    style.backgroundImage = `linear-gradient(${lines}), linear-gradient(90deg, ${lines})`
    const follow = () => {
      const { x, y } = this.map.project(anchor)
      // Squares grow with the zoom and start again at each whole level: 48 pixels at 13, about 68
      // at 13.5, nearly 96 just before 14, then 48 again.
      const side = 48 * 2 ** (this.map.getZoom() % 1)
      style.backgroundSize = `${side}px ${side}px`
      style.backgroundPosition = `${x % side}px ${y % side}px`
    }
    // The first call is needed because `move` fires only once the camera moves.
    follow()
    this.map.on('move', follow)
  }

  private drawRoute(): void {
    if (!this.hasStyle) return
    // With no route, an empty collection clears the line that was drawn before.
    const data = this.scene?.route ?? { type: 'FeatureCollection' as const, features: [] }
    const source = this.map.getSource<GeoJSONSource>(ROUTE_SOURCE)
    if (source) return void source.setData(data)
    this.map.addSource(ROUTE_SOURCE, { type: 'geojson', data })
    this.map.addLayer({
      id: ROUTE_LAYER,
      type: 'line',
      source: ROUTE_SOURCE,
      layout: { 'line-join': 'round', 'line-cap': 'round' },
      paint: { 'line-color': MARKERS.from.color, 'line-width': 5, 'line-opacity': 0.9 },
    })
  }

  private frame({ bounds, centre }: Scene): void {
    // Equal corners mean a single point. Fitting a box without size would zoom in to the limit, so
    // the camera goes there at street level or closer: from zoom 13 to 15, while 17 stays.
    if (!bounds) this.map.jumpTo({ center: centre, zoom: TOWN_ZOOM })
    else if (String(bounds.sw) === String(bounds.ne)) {
      const zoom = Math.max(this.map.getZoom(), STREET_ZOOM)
      this.map.easeTo({ center: bounds.sw, zoom, duration: 250 })
    } else this.map.fitBounds([bounds.sw, bounds.ne], { padding: PADDING, duration: 300 })
  }
}
