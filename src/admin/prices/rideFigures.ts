import { toNumber } from '@/core/numbers'
import { listOf } from '@/core/wire'
import { toPoint } from '@/transport/points'
import type { RouteAlternative, TransportQuote } from '@/transport/records'

/** Whether a route can be drawn: a LineString or MultiLineString with at least two positions. */
function hasLine({ geometry }: RouteAlternative): boolean {
  const coordinates = (geometry as { coordinates?: unknown } | null | undefined)?.coordinates
  return Array.isArray(coordinates) && coordinates.flat(2).filter(Number.isFinite).length >= 4
}

/** The figures of one route. Those that it lacks are taken from the quote. */
export function rideFigures(quote: TransportQuote, chosen: number) {
  const routes = listOf(quote.routes)
  const route = routes[Math.min(chosen, routes.length - 1)]
  const [from, to] = [toPoint(quote.from?.coords), toPoint(quote.to?.coords)]
  return {
    routes,
    route,
    distance: toNumber(route?.distance_km ?? quote.distance_km),
    fare: toNumber(
      route?.gross_fare_fires ?? (toNumber(quote.gross_fare_fires) || quote.fare_fires),
    ),
    commission: toNumber(route?.platform_commission_fires ?? quote.platform_commission_fires),
    payout: toNumber(route?.driver_payout_fires ?? quote.driver_payout_fires),
    from,
    to,
    hasMap: to !== null || routes.some(hasLine),
  }
}
