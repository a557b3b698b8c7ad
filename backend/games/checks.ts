import type { Coin } from '../server/money.ts'

// Checks for values in requests that all games need. Each game refuses in its own words.

export const isCoin = (value: unknown): value is Coin => value === 'coins' || value === 'fires'

/** Both limits are allowed. */
export const isWholeBetween = (value: unknown, min: number, max: number): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= min && value <= max
