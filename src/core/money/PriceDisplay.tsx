import { formatBs, formatCount, formatUsd } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { cx } from '@/ui/cx'
import { DEFAULT_BS_PER_USD, STORE_FIRES_PER_USD, wholeFires } from './fiat'

export type DisplayCurrency = 'usdt' | 'ves' | 'fires'

export interface PriceDisplayProps {
  amountUsdt: number | string | null | undefined
  /** The product's own price in Fires; without one it is calculated from the dollars. */
  amountFires?: number | string | null
  /** Bs and Fires for a dollar. */
  rates?: { bs?: number | string | null; fires?: number | string | null } | null
  /** The currencies in their order, the main one first. */
  displayCurrencies?: readonly string[] | string | null
  isFiresOnly?: boolean
  className?: string
  primaryClassName?: string
  secondaryClassName?: string
}

/** A price in the currencies that a store shows: the first as the price, the others as "≈". */
export function PriceDisplay({
  amountUsdt,
  amountFires,
  rates,
  displayCurrencies,
  isFiresOnly = false,
  className,
  primaryClassName,
  secondaryClassName,
}: PriceDisplayProps) {
  const usd = toNumber(amountUsdt)
  const fires =
    amountFires === null || amountFires === undefined
      ? usd * (toNumber(rates?.fires) || STORE_FIRES_PER_USD)
      : toNumber(amountFires)
  const show = (currency: string) => {
    if (currency === 'fires') return `${formatCount(wholeFires(fires))} 🔥`
    if (currency === 'ves') return formatBs(usd * (toNumber(rates?.bs) || DEFAULT_BS_PER_USD))
    return `${formatUsd(usd)} USD`
  }

  const chosen = isFiresOnly ? 'fires' : displayCurrencies || 'usdt'
  const currencies = typeof chosen === 'string' ? [chosen] : chosen
  const [main = 'usdt', ...others] = currencies
  return (
    <div className={cx('text-right', className)}>
      <div className={cx('font-bold', main === 'fires' && 'text-fire', primaryClassName)}>
        {show(main)}
      </div>
      {others.map((currency) => (
        <div key={currency} className={cx('text-note text-soft', secondaryClassName)}>
          ≈ {show(currency)}
        </div>
      ))}
    </div>
  )
}
