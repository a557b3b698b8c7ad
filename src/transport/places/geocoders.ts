/*
 * Finds places for a typed text through the back end's geocoder and the map service, and brings
 * both answers into the form of `PlaceSuggestion`. Results without a usable point are dropped. A
 * search that fails or takes too long is logged and yields an empty list, so one service can fail
 * without losing what the other found. `reverseGeocode` goes the other way, from a point to a
 * name.
 */
import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { MAP_KEY, MAP_SERVICE_ORIGIN } from '@/core/settings'
import { pointText, toPoint } from '../points'
import type { GeocodedPlace, LatLng } from '../records'

export interface PlaceSuggestion {
  id: string
  label: string
  shortLabel: string
  /** Such as "Sambil, Av. Libertador, Caracas": an avenue alone is too long for a driver to find it. */
  wholeName: string
  coords: LatLng
  address: string
  placeType: string[]
  featureType: string
  categoryKey: string
  /** The city, state and country. */
  context: string[]
  source?: 'photon' | 'maptiler'
  /**
   * Filled in by `rankPlaces`; neither search sets it.
   */
  distanceKm?: number | null
  isCurrentLocation?: boolean
}

interface Search {
  proximity?: LatLng | null
  limit: number
}

interface MapFeature {
  id?: string
  text?: string
  place_name?: string
  center?: unknown[]
  address?: string
  place_type?: string[]
  feature_type?: string
  context?: Pick<MapFeature, 'text' | 'place_name'>[]
}

/** A service that doesn't answer must not hold back what the other has found. */
const PATIENCE_MS = 8000

/**
 * Trims the texts and drops missing and blank ones, as `flatMap` removes an empty array: `['
 * Caracas ', null, '']` becomes `['Caracas']`.
 */
const filled = (texts: (string | null | undefined)[]) => texts.flatMap((text) => text?.trim() || [])

/** Joins texts, without those that an earlier one includes. */
const joined = (texts: (string | null | undefined)[]) =>
  filled(texts)
    .filter((text, index, all) => !all.slice(0, index).some((earlier) => earlier.includes(text)))
    .join(', ')

function orNone(error: unknown): [] {
  logFailure('[transportHelper] Error searching places:', error)
  return []
}

/**
 * Gives `[]` for a place without a point, so that the caller's `flatMap` drops it.
 */
function fromGeocoded(place: GeocodedPlace): PlaceSuggestion | [] {
  const coords = toPoint(place)
  if (!coords) return []
  const { osm_type, osm_id, street, housenumber, city, state, country } = place
  const address = filled([street, housenumber, city, state, country]).join(', ')
  const [name = ''] = filled([place.label, place.name, street, city])
  const type = osm_type || 'place'
  // With only the street `Av. Libertador` and the city `Caracas`, `shortLabel` is the street and
  // `label` is `Av. Libertador, Caracas`. `wholeName` comes out the same, since `joined` leaves
  // out the street that already serves as the name.
  return {
    id: `photon:${osm_type || 'loc'}:${osm_id || pointText(coords)}`,
    label: address || name,
    shortLabel: name || address || 'Ubicación',
    wholeName: joined([name, street, housenumber, city || state]),
    coords,
    address: street?.trim() ?? '',
    placeType: [type],
    featureType: type,
    categoryKey: type,
    context: filled([city, state, country]),
    source: 'photon',
  }
}

export function searchPhotonPlaces(q: string, { proximity, limit }: Search) {
  return http
    .get<{ results?: GeocodedPlace[] }>('/api/ubicacion/geocode', {
      params: { q, limit, near_lat: proximity?.lat, near_lng: proximity?.lng },
      signal: AbortSignal.timeout(PATIENCE_MS),
    })
    .then(({ results }) => (results ?? []).flatMap(fromGeocoded))
    .catch(orNone)
}

/** Not by the shared client, which sends the session's token along. */
async function askMapService(what: string, options: Record<string, string> = {}) {
  // Without a key no request is made, and the empty list makes `reverseGeocode` answer null.
  if (!MAP_KEY) return []
  const query = new URLSearchParams({ key: MAP_KEY, ...options })
  const answer = await fetch(
    `${MAP_SERVICE_ORIGIN}/geocoding/${encodeURIComponent(what)}.json?${query}`,
    { signal: AbortSignal.timeout(PATIENCE_MS) },
  )
  // `fetch` doesn't reject on an error status, so it is checked here. Such an answer counts as
  // nothing found and isn't logged.
  return answer.ok ? (((await answer.json()) as { features?: MapFeature[] }).features ?? []) : []
}

/**
 * The map service puts longitude before latitude, in its parameters as in a feature's `center`:
 * `-66.9036,10.4806` lies in Caracas.
 */
const longitudeFirst = ({ lat, lng }: LatLng) => `${lng},${lat}`

function fromFeature(feature: MapFeature, query: string): PlaceSuggestion | [] {
  const { id, text, place_name, center, place_type = [], feature_type = '' } = feature
  const coords = toPoint({ lng: center?.[0], lat: center?.[1] })
  if (!coords) return []
  const label = (place_name || text || query).trim()
  // `wholeName` gets the short text in front only if the label lacks it: `Sambil` with `Av.
  // Libertador, Caracas` becomes `Sambil, Av. Libertador, Caracas`.
  return {
    id: id || `${pointText(coords)}:${label}`,
    label,
    shortLabel: (text || label).trim(),
    wholeName: label.includes(text?.trim() ?? '') ? label : `${text}, ${label}`,
    coords,
    address: feature.address?.trim() ?? '',
    placeType: place_type,
    featureType: feature_type.trim(),
    categoryKey: (place_type[0] || feature_type).trim(),
    context: filled((feature.context ?? []).map((around) => around.text || around.place_name)),
    source: 'maptiler',
  }
}

export function searchMapTilerPlaces(query: string, { proximity, limit }: Search) {
  return askMapService(query, {
    limit: String(limit),
    language: 'es',
    country: 've',
    autocomplete: 'true',
    ...(proximity && { proximity: longitudeFirst(proximity) }),
  })
    .then((features) => features.flatMap((feature) => fromFeature(feature, query)))
    .catch(orNone)
}

/** The name of a point; null without the map service. */
export const reverseGeocode = (point: LatLng): Promise<string | null> =>
  askMapService(longitudeFirst(point))
    .then(([nearest]) => filled([nearest?.place_name, nearest?.text])[0] ?? null)
    .catch(() => null)
