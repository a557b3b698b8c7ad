/*
 * Renders a quote as a card: the fare in fires, its worth in dollars and bolívares, distance,
 * duration and a one-line summary of the shortest route. The figures come from figuresOf, the two
 * exchange rates from a query. The card doesn't wait for the rates: until both are known it simply
 * leaves out the money.
 */
import { useQuery } from '@tanstack/react-query'
import { formatBs, formatDecimals, formatFires, formatUsd } from '@/core/format'
import { bcvRateOf, fiatQuery } from '@/core/money/fiat'
import { positive } from '@/core/numbers'
import type { TransportQuote } from '../records'
import { figuresOf } from './quotes'

/** The price of the shortest route, with its value in money if both rates are known. */
export function QuoteCard({ quote }: { quote: TransportQuote }) {
  const { data: fiat } = useQuery(fiatQuery)
  const { route, fare, distanceKm, durationSeconds } = figuresOf(quote)
  const [bsPerUsd, firesPerUsd] = [bcvRateOf(fiat), positive(fiat?.config?.fires_per_usdt)]
  // False unless the fare and both rates are known, so the markup can test it directly. A fare of
  // 180 at 90 fires per dollar is 2 USD, and at 40 Bs per dollar 80 Bs.
  const worth = fare !== null &&
    bsPerUsd !== null &&
    firesPerUsd !== null && {
      usd: `${formatUsd(fare / firesPerUsd)} USD`,
      bs: formatBs((fare / firesPerUsd) * bsPerUsd),
    }
  // Shared by the distance row and the route summary, so both show the same rounding.
  const distance = `${formatDecimals(distanceKm, 3)} km`

  return (
    <section
      aria-label="Cotización"
      className="divide-y divide-line rounded-card bg-raised px-4 py-1 text-note text-soft *:py-3 [&_b]:font-semibold [&_b]:text-ink"
    >
      <div className="flex flex-wrap items-end justify-between gap-x-3 gap-y-1">
        <p>
          Cotización
          <span className="block text-title whitespace-nowrap text-fire">{formatFires(fare)}</span>
        </p>
        {worth && (
          <div className="ml-auto text-right">
            <p>
              Equivalente: <b>{worth.usd} (BCV)</b>
            </p>
            <p>
              Equivalente: <b>{worth.bs}</b>
            </p>
          </div>
        )}
      </div>
      <div className="grid gap-1 *:flex *:justify-between">
        <p>
          Distancia: <b>{distance}</b>
        </p>
        <p>
          Duración: <b>{durationSeconds ? `${Math.round(durationSeconds / 60)} min` : 'N/D'}</b>
        </p>
      </div>
      {route && (
        <p>
          Ruta (más corta)
          <b className="block">
            {[formatFires(fare), ...(worth ? [worth.usd, worth.bs] : []), distance].join(' · ')}
          </b>
        </p>
      )}
    </section>
  )
}
