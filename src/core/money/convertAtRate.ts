import { formatAmount } from '@/core/format'

export type RateMode = 'multiply' | 'divide'

/** Converts an amount at the rate: dollars to Bs (`multiply`), or Bs to dollars. */
export function convertAtRate(mode: RateMode, typed: string, rate: number): string {
  const amount = Number(typed)
  const valid = Number.isFinite(amount) && amount >= 0 ? amount : 0
  return mode === 'multiply'
    ? `${formatAmount(valid * rate)} Bs`
    : `${formatAmount(valid / rate)} USD`
}
