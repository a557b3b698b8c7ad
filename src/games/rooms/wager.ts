import { formatShortAmount } from '@/core/format'

export type StakeCurrency = 'coins' | 'fires'
export type CurrencyFilter = 'all' | StakeCurrency
export type Visibility = 'public' | 'private'

export const CURRENCIES = [
  { value: 'coins', label: 'Coins' },
  { value: 'fires', label: 'Fires' },
] as const

/** What every player of a room stakes. */
export interface Wager {
  mode: StakeCurrency
  bet_amount: number
}

/**
 * The sign of a currency. Bingo and raffles show Coins as 🪙 and have functions of their own:
 * `bingoSign`, `raffleSign`.
 */
export const stakeSign = (currency: string) => (currency === 'coins' ? '💰' : '🔥')

/** For example "100 💰". */
export const formatStake = (amount: unknown, currency: string) =>
  `${formatShortAmount(amount)} ${stakeSign(currency)}`
