import { formatShortAmount } from '@/core/format'

export type StakeCurrency = 'coins' | 'fires'
export type CurrencyFilter = 'all' | StakeCurrency
export type Visibility = 'public' | 'private'

export const CURRENCIES = [
  { value: 'coins', label: 'Coins' },
  { value: 'fires', label: 'Fires' },
] as const

/** What every player of a room puts in. */
export interface Wager {
  mode: StakeCurrency
  bet_amount: number
}

/** Bingo and raffles show Coins as 🪙: `bingoSign`, `raffleSign`. */
export const stakeSign = (currency: string) => (currency === 'coins' ? '💰' : '🔥')

/** "100 💰" */
export const formatStake = (amount: unknown, currency: string) =>
  `${formatShortAmount(amount)} ${stakeSign(currency)}`
