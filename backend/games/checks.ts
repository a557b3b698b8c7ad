import type { Coin } from '../server/money.ts'

// What every game asks of a request's values. Each refuses in its own words.

export const isCoin = (value: unknown): value is Coin => value === 'coins' || value === 'fires'

/** Both ends count. */
export const isWholeBetween = (value: unknown, min: number, max: number): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= min && value <= max
