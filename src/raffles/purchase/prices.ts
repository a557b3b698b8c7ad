import { formatBs, formatShortAmount, formatUsd } from '@/core/format'
import type { Balance } from '@/core/money/balance'
import { toCents } from '@/core/numbers'
import { RAFFLE_FIRES_PER_USD } from '../constants'
import type { Raffle, RafflePrizeMeta } from '../records'

/** The fields that decide a raffle's prices; a draft has them too. */
export interface Priced extends Pick<
  Raffle,
  'mode' | 'entryPriceFire' | 'entryPriceCoin' | 'allowFiresPayment'
> {
  prizeMeta?: Pick<RafflePrizeMeta, 'isPromotion'> | null
}

/** Whether the buyer pays the host directly: that money never passes through the platform. */
export const isPaidOutside = ({ mode, prizeMeta }: Priced): boolean =>
  mode === 'prize' && !prizeMeta?.isPromotion

export const raffleSign = ({ mode }: Pick<Raffle, 'mode'>) => (mode === 'coins' ? '🪙' : '🔥')

/** What this many numbers cost, in Coins for a Coins raffle, otherwise in Fires. */
export const costOf = ({ mode, entryPriceCoin, entryPriceFire }: Priced, count: number): number =>
  (toCents(mode === 'coins' ? entryPriceCoin : entryPriceFire) * count) / 100

export const balanceFor = ({ mode }: Pick<Raffle, 'mode'>, balance: Balance): number =>
  mode === 'coins' ? balance.coins : balance.fires

/** What the wallet lacks for this many numbers; 0 when it holds enough. */
export const missingFor = (raffle: Priced, count: number, balance: Balance): number =>
  Math.max(0, toCents(costOf(raffle, count)) - toCents(balanceFor(raffle, balance))) / 100

export const walletPrice = (raffle: Priced, count: number): string =>
  `${formatShortAmount(costOf(raffle, count))} ${raffleSign(raffle)}`

/** What is paid to the host of a prize raffle: in dollars, and in Bs once the rate is known. */
export function moneyPrice(raffle: Priced, count: number, bsPerUsd: number | null): string {
  if (count === 0) return ''
  if (raffle.prizeMeta?.isPromotion) return 'Gratis'
  const dollars = costOf(raffle, count) / RAFFLE_FIRES_PER_USD
  if (dollars === 0) return 'Lo indica el organizador'
  return formatUsd(dollars) + (bsPerUsd ? ` · ${formatBs(dollars * bsPerUsd)}` : '')
}

/** The price in each way of paying that the raffle accepts. */
export function everyPrice(raffle: Priced, count: number, bsPerUsd: number | null): string {
  if (raffle.mode !== 'prize') return walletPrice(raffle, count)
  const money = moneyPrice(raffle, count, bsPerUsd)
  const takesFires = raffle.allowFiresPayment && costOf(raffle, count) > 0
  return takesFires ? `${walletPrice(raffle, count)} o ${money}` : money
}
