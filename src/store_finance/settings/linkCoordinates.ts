import type { Coordinates } from '@/core/places/coordinates'

const NUMBER = String.raw`(-?\d+(?:\.\d+)?)`

/** The only places in a link where coordinates are read: another pair of numbers must not move the store. */
const PATTERNS = [
  String.raw`@${NUMBER},\s*${NUMBER}`,
  String.raw`[?&]q=${NUMBER},\s*${NUMBER}`,
  `!3d${NUMBER}!4d${NUMBER}`,
].map((pattern) => new RegExp(pattern))

/** The point to which a store's map link leads; null if the link doesn't hold it. */
export function coordinatesInLink(link: string): Coordinates | null {
  const found = PATTERNS.map((pattern) => pattern.exec(link)).find(Boolean)
  const [lat, lng] = [Number(found?.[1]), Number(found?.[2])]
  return Number.isFinite(lat) && Number.isFinite(lng) ? { lat, lng } : null
}
