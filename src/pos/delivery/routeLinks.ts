/*
 * Builds OpenStreetMap addresses from a quote's two points. Without an origin the map centres on
 * the destination at a fixed zoom and there are no directions.
 */
import { OPENSTREETMAP_URL } from '@/core/settings'
import { toPoint } from '@/transport/points'
import type { TransportQuote } from '@/transport/records'

const MARGIN_DEGREES = 0.01

/** The addresses of the maps that show a quote's route; null without a destination. */
export function routeLinks(quote: TransportQuote) {
  const [from, to] = [toPoint(quote.from?.coords), toPoint(quote.to?.coords)]
  if (!to) return null
  const embed = `${OPENSTREETMAP_URL}/export/embed.html`
  const marker = `layer=mapnik&marker=${to.lat}%2C${to.lng}`
  const map = `${OPENSTREETMAP_URL}/?mlat=${to.lat}&mlon=${to.lng}#map=15/${to.lat}/${to.lng}`
  if (!from) return { map, embed: `${embed}?${marker}&zoom=15` }
  // West, south, east, north, whichever point lies further in each direction. Longitudes -66.90
  // and -66.80 give -66.91 to -66.79, and the margin keeps the box from shrinking to nothing when
  // both points coincide.
  const box = [
    Math.min(from.lng, to.lng) - MARGIN_DEGREES,
    Math.min(from.lat, to.lat) - MARGIN_DEGREES,
    Math.max(from.lng, to.lng) + MARGIN_DEGREES,
    Math.max(from.lat, to.lat) + MARGIN_DEGREES,
  ]
  return {
    map,
    embed: `${embed}?bbox=${encodeURIComponent(box.join(','))}&${marker}`,
    directions: `${OPENSTREETMAP_URL}/directions?engine=fossgis_osrm_car&route=${from.lat},${from.lng};${to.lat},${to.lng}`,
  }
}
