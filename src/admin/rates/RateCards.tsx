/*
 * Shows the BCV and Binance rates, each with a button that captures it anew, and the platform's
 * own buying and selling rates. The market cards take their figure from the list of captured
 * rates, the operating card mainly from the FIAT context. A capture refreshes both queries and the
 * BCV history, so the operating card follows a new market rate without any link between the
 * components.
 */
import { useQuery } from '@tanstack/react-query'
import { RefreshCw } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatAmount, formatCount, formatDateTime } from '@/core/format'
import { bcvHistoryQuery } from '@/core/money/bcvHistory'
import { fiatQuery, firesPerUsdOf } from '@/core/money/fiat'
import { http } from '@/core/net/http'
import { positive, toNumber } from '@/core/numbers'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { Card } from '@/ui/Card'
import type { FiatRate, RateSource } from '../rateRecords'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { fiatRatesQuery } from './queries'

/**
 * The unit stays when there is no rate, so such a card reads "— Bs".
 */
const Rate = ({ children }: { children: ReactNode }) => (
  <p>
    <span className="text-figure">{children}</span> <span className="text-soft">Bs</span>
  </p>
)
/**
 * A rate must be above zero to be shown; a zero would look like a real price.
 */
const shown = (rate: unknown) => (positive(rate) ? formatAmount(rate) : '—')

/** A market's rate, and the button that reads it again. */
export function MarketRate({ source, title }: { source: RateSource; title: string }) {
  const { data: rates } = useQuery(fiatRatesQuery)
  // Takes the first row of this source, so the card relies on the list having the newest rows
  // first.
  const latest = rates?.find((rate) => rate.source === source)
  const capture = useAction({
    // The same for both markets: while one is being read, the other waits.
    on: 'fiat:capture',
    does: source,
    // The body names one market, so the other one isn't read again.
    send: () => http.post<unknown>('/api/admin/fiat/scrape', { source }),
    refreshes: [fiatRatesQuery.queryKey, fiatQuery.queryKey, bcvHistoryQuery.queryKey],
    ...byNewRow<void, FiatRate, unknown>({
      // The new row is looked for in a fresh list, not in the one that was cached before the
      // capture.
      read: () => readNow(fiatRatesQuery),
      // A row of the other market is no proof that this one was read.
      fits: (rate) => rate.source === source,
    }),
    success: `Tasa ${source.toUpperCase()} actualizada`,
    failure: 'Error al actualizar tasas FIAT',
  })
  return (
    <Card role="group" aria-label={title}>
      <div className="flex items-center justify-between gap-2">
        <h2 className="font-semibold">{title}</h2>
        <ActionButton
          of={capture}
          whom={title}
          look="quiet"
          size="small"
          icon={<RefreshCw />}
          busy="Consultando…"
        >
          Consultar
        </ActionButton>
      </div>
      <Rate>{shown(latest?.rate)}</Rate>
      {latest && (
        <p className="text-note text-faint">Capturado: {formatDateTime(latest.captured_at)}</p>
      )}
    </Card>
  )
}

/** How far the platform's buying rate is below Binance's, in percent. */
function marginOf(rates: readonly FiatRate[] | undefined, buying: unknown): number {
  // Gives undefined while the list loads or when it has no row of that source.
  const rateOf = (source: FiatRate['source']) => rates?.find((rate) => rate.source === source)?.rate
  // This is the divisor below, so a zero or missing rate must become null first.
  const binance = positive(rateOf('binance'))
  // The current buying rate goes first; the platform's captured row is used only when that one is
  // missing.
  const own = toNumber(buying, null) ?? toNumber(rateOf('tarvoqor'), null)
  // With Binance at 200 and a buying rate of 190, 100 × (1 - 0.95) gives 5. A buying rate of 210
  // also gives 5, as the sign is dropped. If either rate is missing the result is 0, which hides
  // the line in the card.
  return binance === null || own === null ? 0 : Math.abs(100 * (1 - own / binance))
}

/** The rates at which the platform buys and sells a dollar. */
export function OperatingRates() {
  const { data: fiat } = useQuery(fiatQuery)
  const { data: rates } = useQuery(fiatRatesQuery)
  // Both are undefined until the context is read, which gives two dashes and leaves out the
  // amounts beside the peg.
  const [buying, selling] = [fiat?.buyRate?.rate, fiat?.sellRate?.rate]
  // Formatted before it is compared with a formatted 0, so a margin too small to show in the
  // written digits is hidden too, instead of appearing as 0%.
  const margin = formatAmount(marginOf(rates, buying))
  return (
    <Card role="group" aria-label="TarvoQOR (Operativa)" className="grid gap-3 border-accent/40!">
      <h2 className="font-semibold">TarvoQOR (Operativa)</h2>
      <div className="grid gap-x-4 gap-y-3 sm:grid-cols-2">
        <div>
          <p className="text-note font-medium text-soft">Compra (Binance - margen)</p>
          <Rate>{shown(buying)}</Rate>
        </div>
        <div>
          <p className="text-note font-medium text-soft">Venta (Binance + margen)</p>
          <Rate>{shown(selling)}</Rate>
        </div>
      </div>
      <div className="flex flex-wrap justify-between gap-x-4 text-note text-soft">
        <p>
          Peg: {formatCount(firesPerUsdOf(fiat))} fuegos = {formatAmount(1)} USD
          {positive(buying) && ` (≈ ${formatAmount(buying)} Bs compra)`}
          {positive(selling) && ` / (≈ ${formatAmount(selling)} Bs venta)`}
        </p>
        {margin !== formatAmount(0) && <p>Margen vs Binance ≈ {margin}%</p>}
      </div>
    </Card>
  )
}
