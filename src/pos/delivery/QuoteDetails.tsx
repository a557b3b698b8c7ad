/*
 * Shows a quote's cost, distance and duration, the balances of the store and of the user, and a
 * map of the route. The cover figures come ready from the caller, while rates and the user's own
 * balance are read here, the latter polled at the same pace as the store's wallet. Figures that
 * are null are left out or shown as a dash, and the map appears only when routeLinks finds a
 * destination.
 */
import { formatFires, formatUsd } from '@/core/format'
import { useBalance, useBalancePoll } from '@/core/money/balance'
import { pollEvery } from '@/core/net/polling'
import { toNumber } from '@/core/numbers'
import { useKnownRates } from '@/store/money/useRates'
import type { TransportQuote } from '@/transport/records'
import { buttonClass } from '@/ui/Button'
import { type coverOf, WALLET_POLL_MS } from './fare'
import { routeLinks } from './routeLinks'

/** The operating rate is the till's and 5% more. */
const OPERATING_MARGIN = 1.05

/** A fare, whether the store's wallet can pay it, and the route that it was computed for. */
export function QuoteDetails({
  quote,
  cover: { balance, owes, required, missing },
  walletAddress,
}: {
  quote: TransportQuote
  /**
   * The same result that decides whether the dialog can save, so the missing amount shown here
   * agrees with the state of its button.
   */
  cover: ReturnType<typeof coverOf>
  walletAddress: string | null | undefined
}) {
  const rates = useKnownRates()
  const own = useBalance()
  useBalancePoll(pollEvery(WALLET_POLL_MS))
  // The null fallback keeps an unknown fare apart from a fare of 0, which is shown as a real
  // amount.
  const fires = toNumber(quote.fare_fires, null)
  // With 1200 Fires and a rate of 100 Fires per USDT this is 12 × 1.05 = 12.6 USDT. If either
  // figure is unknown there is no estimate, and the last line shows the quote's own fare_usdt
  // without the margin.
  const estimate =
    fires === null || rates.fires === null ? null : (fires / rates.fires) * OPERATING_MARGIN
  // Rounded to whole minutes when shown: 90 seconds read as 2 min, and 0 as N/D.
  const seconds = toNumber(quote.duration_seconds)
  const route = routeLinks(quote)
  // Shared by both route links, which open in a new tab so that the dialog stays as it is.
  const link = {
    target: '_blank',
    rel: 'noreferrer',
    className: buttonClass({ look: 'quiet', size: 'small' }),
  }
  return (
    <>
      <section
        aria-label="Cotización"
        className="grid gap-1 rounded-card bg-raised p-4 text-note text-soft"
      >
        <div className="flex items-baseline justify-between gap-3 text-ink">
          <h3 className="text-section">Cotización</h3>
          <b className="text-title text-fire">{fires === null ? '—' : formatFires(fires)}</b>
        </div>
        {estimate !== null && (
          <p className="text-right">≈ {formatUsd(estimate)} USDT (tasa operativa +5%)</p>
        )}
        <p>Distancia: {toNumber(quote.distance_km).toLocaleString('es-VE')} km</p>
        <p>Duración: {seconds ? `${Math.round(seconds / 60)} min` : 'N/D'}</p>
        {balance !== null && <p>Balance tienda: {formatFires(balance)}</p>}
        <p>Balance usuario: {formatFires(own.fires)}</p>
        {walletAddress && (
          <p>
            Wallet tienda: <span className="break-all select-all">{walletAddress}</span>
          </p>
        )}
        {required !== null && <p>Requerido: {formatFires(required)}</p>}
        {owes > 0 && <p>Otras entregas por pagar: {formatFires(owes)}</p>}
        {missing > 0 && (
          <p className="font-semibold text-bad">
            Faltan {formatFires(missing)} para cubrir el delivery.
          </p>
        )}
      </section>
      {route && (
        <section className="grid gap-2">
          <h3 className="font-semibold">Ruta usada para el cobro</h3>
          {/* oxlint-disable-next-line react/iframe-missing-sandbox -- the map needs its scripts and its own origin */}
          <iframe
            title="Ruta delivery"
            src={route.embed}
            loading="lazy"
            referrerPolicy="no-referrer-when-downgrade"
            className="h-44 w-full rounded-field border border-line bg-raised"
          />
          <div className="flex flex-wrap gap-2">
            {route.directions && (
              <a href={route.directions} {...link}>
                Ver ruta sugerida
              </a>
            )}
            <a href={route.map} {...link}>
              Abrir en mapa
            </a>
          </div>
        </section>
      )}
      <p className="font-semibold">
        Costo de delivery: {fires !== null && formatFires(fires)} •{' '}
        {formatUsd(estimate ?? quote.fare_usdt)} USDT
      </p>
    </>
  )
}
