import { useQuery } from '@tanstack/react-query'
import { fiatQuery, PLATFORM_FIRES_PER_USD } from '@/core/money/fiat'
import { PriceDisplay } from '@/core/money/PriceDisplay'
import { positive } from '@/core/numbers'
import type { WireNumber } from '@/core/wire'

/** A price as the market shows it: in Fires, with its dollars beside it. */
export function MarketPrice({
  usd,
  fires,
  className,
}: {
  usd: number
  /** The product's own price in Fires. */
  fires?: WireNumber | null
  /** For the leading figure. */
  className?: string
}) {
  const rates = useQuery(fiatQuery).data?.rates
  return (
    <PriceDisplay
      amountUsdt={usd}
      amountFires={fires}
      rates={{ fires: positive(rates?.fires) ?? PLATFORM_FIRES_PER_USD }}
      displayCurrencies={['fires', 'usdt']}
      className="flex flex-wrap items-baseline gap-x-2 whitespace-nowrap"
      primaryClassName={className}
    />
  )
}
