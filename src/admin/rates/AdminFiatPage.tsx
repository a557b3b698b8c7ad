/*
 * Lays out the exchange rate page: the settings beside the rate cards and the BCV history, with
 * the captured rates and the operations below. The page reads only the figure for its heading. The
 * sections read their own queries, and what they have in common passes through the query cache,
 * not through props.
 */
import { useQuery } from '@tanstack/react-query'
import { formatCount } from '@/core/format'
import { firesPerUsdOf } from '@/core/money/fiat'
import { SectionHead } from '../shared/SectionHead'
import { FiatSettings } from './FiatSettings'
import { fiatContextQuery } from './queries'
import { MarketRate, OperatingRates } from './RateCards'
import { BcvHistory, CapturedRates, FiatOperations } from './tables'

/** The platform's exchange rates, their sources and their settings. */
export function AdminFiatPage() {
  // Has the same key as fiatQuery, so an answer polled here also reaches the settings and the
  // operating rates, which read that query.
  const { data: fiat } = useQuery(fiatContextQuery)
  return (
    <>
      <SectionHead
        title="FIAT / Tasas y Operaciones"
        note={
          <span className="text-note">
            Monitoreo del plugin FIAT: tasas BCV, Binance P2P y tasas operativas TarvoQOR (compra
            Binance - margen / venta Binance + margen) con peg de {formatCount(firesPerUsdOf(fiat))}{' '}
            fuegos = 1 USD.
          </span>
        }
      />
      <div className="grid items-start gap-4 xl:grid-cols-[24rem_1fr]">
        <FiatSettings />
        <div className="grid min-w-0 gap-4">
          <div className="grid gap-4 sm:grid-cols-2">
            <MarketRate source="bcv" title="BCV (USD/VES)" />
            <MarketRate source="binance" title="Binance P2P (USD/VES)" />
          </div>
          <OperatingRates />
          <BcvHistory />
        </div>
      </div>
      <div className="mt-4 grid gap-4">
        <CapturedRates />
        <FiatOperations />
      </div>
    </>
  )
}
