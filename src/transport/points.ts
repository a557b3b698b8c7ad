import { formatShortAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { parseUrl } from '@/core/parseUrl'
import { extractCoordsFromText, PIN_IN_LINK } from '@/core/places/typedPlace'
import type { LatLng } from './records'

/** A point as it may arrive: as text, with a half missing, or with `lon` for `lng`. */
export type LoosePoint = { lat?: unknown; lng?: unknown; lon?: unknown } | null | undefined

export function toPoint(loose: LoosePoint): LatLng | null {
  const [lat, lng] = [toNumber(loose?.lat, null), toNumber(loose?.lng ?? loose?.lon, null)]
  return lat === null || lng === null ? null : { lat, lng }
}

/** The point, or null if it isn't on the earth. */
export function validPoint(loose: LoosePoint): LatLng | null {
  const point = toPoint(loose)
  return point && Math.abs(point.lat) <= 90 && Math.abs(point.lng) <= 180 ? point : null
}

export const isValidPoint = (loose: LoosePoint): boolean => validPoint(loose) !== null

/** "10.5,-66.9", as links and fields hold a point. */
export const pointText = ({ lat, lng }: LatLng): string => `${lat},${lng}`

/** "10.50000, -66.90000", to be read. */
export const formatPoint = ({ lat, lng }: LatLng, decimals = 5, between = ', '): string =>
  lat.toFixed(decimals) + between + lng.toFixed(decimals)

const EARTH_RADIUS_KM = 6371
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** The straight distance between two points. */
export function haversineKm(one: LoosePoint, other: LoosePoint): number | null {
  const [a, b] = [toPoint(one), toPoint(other)]
  if (!a || !b) return null
  const h =
    Math.sin(radians(b.lat - a.lat) / 2) ** 2 +
    Math.cos(radians(a.lat)) * Math.cos(radians(b.lat)) * Math.sin(radians(b.lng - a.lng) / 2) ** 2
  return toNumber(2 * Math.atan2(Math.sqrt(h), Math.sqrt(1 - h)) * EARTH_RADIUS_KM, null)
}

/** "2,5 km" */
export const formatKm = (km: number): string => `${formatShortAmount(Math.round(km * 10) / 10)} km`

const NUMBER = String.raw`(-?\d+(?:\.\d+)?)`
const PAIR = new RegExp(String.raw`${NUMBER}[,\s]+${NUMBER}`)
const ONLY_A_PAIR = new RegExp(String.raw`^[@(]?\s*${NUMBER}[,\s][,\s+]*${NUMBER}\)?$`)
const VIEW_CENTRE = new RegExp(String.raw`@\s*${NUMBER},\s*${NUMBER}`)
const POINT_PARAMETERS = ['q', 'll', 'daddr', 'saddr', 'query']

export const holdsPair = (text: string): boolean => PAIR.test(text)

/** Whether a text is just two numbers, on the earth or not. */
export const isBarePair = (text: string): boolean => ONLY_A_PAIR.test(text.trim())

/** The first two numbers of a text, even those of a street. For what people type, use `pointInText`. */
export function parseCoords(value: string | number | null | undefined): LatLng | null {
  const text = String(value ?? '')
    .trim()
    .replaceAll(',+', ',')
  const query = text.startsWith('http') ? parseUrl(text)?.searchParams : null
  const found =
    VIEW_CENTRE.exec(text) ??
    PIN_IN_LINK.exec(text) ??
    POINT_PARAMETERS.map((name) => PAIR.exec(query?.get(name) ?? '')).find(Boolean) ??
    PAIR.exec(text)
  return found ? { lat: Number(found[1]), lng: Number(found[2]) } : null
}

/** The point in a text: a pair of numbers alone, or that of a link. "Calle 5, 10" is a street. */
export function pointInText(value: string | null | undefined): LatLng | null {
  const text = value?.trim() ?? ''
  if (isBarePair(text)) return validPoint(parseCoords(text))
  const link = /https?:\/\/.+/i.exec(text)?.[0] ?? ''
  const point = validPoint(parseCoords(PIN_IN_LINK.exec(link)?.[0] ?? link))
  // A link may name a street: whole numbers then belong to that.
  const isWhole = Number.isInteger(point?.lat) && Number.isInteger(point?.lng)
  return isWhole ? extractCoordsFromText(link) : point
}
