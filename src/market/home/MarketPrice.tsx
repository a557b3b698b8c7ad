import { useQuery } from '@tanstack/react-query'
import { fiatQuery, PLATFORM_FIRES_PER_USD } from '@/core/money/fiat'
import { PriceDisplay } from '@/core/money/PriceDisplay'
import { positive } from '@/core/numbers'

/** A price in the market: in Fires, as it is charged, and in dollars. */
export function MarketPrice({
  usd,
  className,
}: {
  usd: number
  /** For the first of the two figures. */
  className?: string
}) {
  const rates = useQuery(fiatQuery).data?.rates
  return (
    <PriceDisplay
      amountUsdt={usd}
      rates={{ fires: positive(rates?.fires) ?? PLATFORM_FIRES_PER_USD }}
      displayCurrencies={['fires', 'usdt']}
      className="flex flex-wrap items-baseline gap-x-2 whitespace-nowrap"
      primaryClassName={className}
    />
  )
}
