import { positive, toCents, toNumber } from '@/core/numbers'
import { OPENSTREETMAP_URL } from '@/core/settings'
import { toPoint } from '@/transport/points'
import type { TransportQuote } from '@/transport/records'

/** A store pays its drivers in Fires, and offers deliveries only with this many in its wallet. */
export const FIRES_FOR_DELIVERY = 6000
/** While a delivery is being set up, a top-up shows by itself. */
export const WALLET_POLL_MS = 8000

/**
 * Whether the store's wallet can pay a fare, beside those that it `owes` already. What isn't known
 * stands in nobody's way.
 */
export function coverOf(
  walletFires: number | null | undefined,
  quote: TransportQuote | undefined,
  owes = 0,
) {
  const balance = walletFires ?? toNumber(quote?.store_fires_balance, null)
  const [dollars, rate] = [toNumber(quote?.fare_usdt, null), positive(quote?.fires_per_usdt)]
  const required =
    toNumber(quote?.fare_fires, null) ??
    (dollars !== null && rate ? toCents(dollars * rate) / 100 : null)
  const isAllowed = balance === null || balance >= FIRES_FOR_DELIVERY
  const missing = balance === null || required === null ? 0 : Math.max(0, required + owes - balance)
  return { balance, owes, required, missing, isAllowed, canSave: isAllowed && missing === 0 }
}

const MARGIN_DEGREES = 0.01

/** The addresses that show a quote's route; none without a destination. */
export function routeLinks(quote: TransportQuote) {
  const [from, to] = [toPoint(quote.from?.coords), toPoint(quote.to?.coords)]
  if (!to) return null
  const embed = `${OPENSTREETMAP_URL}/export/embed.html`
  const marker = `layer=mapnik&marker=${to.lat}%2C${to.lng}`
  const map = `${OPENSTREETMAP_URL}/?mlat=${to.lat}&mlon=${to.lng}#map=15/${to.lat}/${to.lng}`
  if (!from) return { map, embed: `${embed}?${marker}&zoom=15` }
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
