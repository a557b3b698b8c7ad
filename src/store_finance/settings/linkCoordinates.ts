import type { Coordinates } from '@/core/places/coordinates'

const NUMBER = String.raw`(-?\d+(?:\.\d+)?)`

/** In these places only: a stray pair of numbers must not move a store on the map. */
const PATTERNS = [
  String.raw`@${NUMBER},\s*${NUMBER}`,
  String.raw`[?&]q=${NUMBER},\s*${NUMBER}`,
  `!3d${NUMBER}!4d${NUMBER}`,
].map((pattern) => new RegExp(pattern))

/** Where a store's map link points; null when the link doesn't tell. */
export function coordinatesInLink(link: string): Coordinates | null {
  const found = PATTERNS.map((pattern) => pattern.exec(link)).find(Boolean)
  const [lat, lng] = [Number(found?.[1]), Number(found?.[2])]
  return Number.isFinite(lat) && Number.isFinite(lng) ? { lat, lng } : null
}
