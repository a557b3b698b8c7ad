import { linkIn } from '@/core/links/sitePaths'
import type { Coordinates } from './coordinates'

const PAIR = String.raw`(-?\d{1,3}(?:\.\d+)?)\s*,\s*(-?\d{1,3}(?:\.\d+)?)(?![\d.])`
const WHOLE_TEXT = new RegExp(`^${PAIR}$`)
/** The place that a link names. Its "@…" is only the middle of the map on screen. */
export const PIN_IN_LINK = /!3d(-?\d+(?:\.\d+)?)!4d(-?\d+(?:\.\d+)?)/
/** How links contain a place, the most exact form first: the searched place, then the map's. */
const IN_LINKS = [
  new RegExp(`[?&](?:query|q|ll)=(?:loc:)?${PAIR}`),
  PIN_IN_LINK,
  new RegExp(`[@/=]${PAIR}`),
]

const decoded = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * The coordinates in a typed text: two numbers that are all of it, or part of a link. "Calle 5, 10"
 * is a street.
 */
export function extractCoordsFromText(text: string): Coordinates | null {
  const trimmed = text.trim()
  // A link may be encoded twice, if one application has passed it to another.
  const link = decoded(decoded(linkIn(trimmed) ?? ''))
  const found =
    WHOLE_TEXT.exec(trimmed) ?? IN_LINKS.map((form) => form.exec(link)).find((match) => match)
  if (!found) return null
  const place = { lat: Number(found[1]), lng: Number(found[2]) }
  return Math.abs(place.lat) <= 90 && Math.abs(place.lng) <= 180 ? place : null
}
