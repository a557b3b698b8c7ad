/*
 * Shows what a dollar costs in bolívares, now and over the last days. The current rates are read
 * here, while the history comes from the caller, so the two load and fail apart: one can be shown
 * while the other is still loading or has an error. `Rates` lays out the current figures with
 * their notes, `History` the daily rows.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatDate, formatDateTime } from '@/core/format'
import { type BcvDailyRate, type FiatContext, fiatQuery } from '@/core/money/fiat'
import { positive, toNumber } from '@/core/numbers'
import { Loaded, type Read } from '@/ui/lists/Loaded'
import { QuietLine } from '@/ui/TitledCard'
import { EconomyCard } from './EconomyCard'

/** The platform's current rates, and the official rate of the last days. */
export function RatesCard({ history }: { history: Read<BcvDailyRate[]> }) {
  // `fiatQuery` is a shared query definition, so other components that use it read the same cache
  // entry rather than a copy of their own.
  const fiat = useQuery(fiatQuery)
  return (
    <EconomyCard title="FIAT" note="(tasa, spread y tabla BCV)" tag="USD/VES">
      <Loaded
        read={fiat}
        failure="No hay contexto FIAT disponible."
        skeleton={<QuietLine>Cargando contexto FIAT...</QuietLine>}
      >
        {(context) => <Rates fiat={context} />}
      </Loaded>
      <div className="flex justify-between gap-3 pt-2 text-note text-soft">
        <h4 className="font-medium">Histórico BCV (1 vez al día)</h4>
        {history.data && <span className="text-faint">{history.data.length} día(s)</span>}
      </div>
      <Loaded
        read={history}
        failure="No se pudo cargar el histórico BCV."
        skeleton={<QuietLine>Cargando histórico BCV...</QuietLine>}
      >
        {(days) => <History days={days} />}
      </Loaded>
    </EconomyCard>
  )
}

/**
 * A rate that is missing, zero or negative shows as '- Bs/USD', so that nobody reads 0 as a price.
 */
const perDollar = (rate: unknown) => `${positive(rate) ? formatAmount(rate) : '-'} Bs/USD`

/**
 * A read can succeed and still bring null. `Loaded` handles the failed read, this the empty one,
 * both with the same words.
 */
function Rates({ fiat }: { fiat: FiatContext | null }) {
  if (!fiat) return <QuietLine>No hay contexto FIAT disponible.</QuietLine>
  const { bcvRate, buyRate, sellRate, config, policy } = fiat
  // Five is used when the settings hold no readable margin. The format is Venezuelan, with a
  // decimal comma: 2.5 becomes '2,5' and the buying label reads '-2,5%'. The margin appears in the
  // labels alone; the rates below come ready from the server and aren't recalculated with it.
  const margin = toNumber(config?.margin_percent, 5).toLocaleString('es-VE')
  // Rows of name, rate and an optional note. The name also serves as the React key, so two rows
  // must not share one. The buying rate has no note, so its row ends after the second item.
  const rates = [
    [
      'BCV (referencia interna tiendas)',
      `1 USD = ${formatAmount(bcvRate?.rate)} Bs`,
      policy?.stores_internal_fx?.note,
    ],
    [`FIAT Compra (vs Binance -${margin}%)`, perDollar(buyRate?.rate)],
    [
      `FIAT Venta (vs Binance +${margin}%)`,
      perDollar(sellRate?.rate),
      policy?.fiat_withdrawals_fx?.note,
    ],
  ]
  return (
    <dl className="grid gap-3">
      {rates.map(([name, rate, note]) => (
        <div key={name}>
          <dt className="text-note font-medium text-soft">{name}</dt>
          <dd className="text-section">{rate}</dd>
          {note && <dd className="text-note text-faint">{note}</dd>}
        </div>
      ))}
    </dl>
  )
}

/** A plain table: its three narrow columns fit a phone, where a `DataTable` would show cards. */
function History({ days }: { days: BcvDailyRate[] }) {
  // An empty history is a valid answer, not a failure, so it gets a sentence in place of a table
  // with headings alone.
  if (days.length === 0) return <QuietLine>Aún no hay filas en el histórico BCV.</QuietLine>
  // The rows are keyed by position, which suffices because the cells hold no state that could end
  // up on another row. Days are shown in the order received, without sorting.
  return (
    <table aria-label="Histórico BCV" className="w-full text-right text-note text-soft">
      <thead>
        <tr className="text-faint *:pb-1 *:align-bottom *:font-normal">
          <th className="text-left">Fecha</th>
          <th>BCV (Bs por 1 USD)</th>
          <th>Capturado</th>
        </tr>
      </thead>
      <tbody>
        {days.map(({ rate_date, rate, captured_at }, at) => (
          <tr key={at} className="border-t border-line whitespace-nowrap *:py-1">
            <td className="text-left">{formatDate(rate_date) || '-'}</td>
            <td className="font-semibold text-ink">{formatAmount(rate)}</td>
            <td className="pl-3 text-faint">{formatDateTime(captured_at) || '-'}</td>
          </tr>
        ))}
      </tbody>
    </table>
  )
}
