/** The number in a wire value that may come as text; the fallback when there is none. */
export function toNumber(value: unknown): number
export function toNumber<T>(value: unknown, fallback: T): number | T
export function toNumber(value: unknown, ...given: unknown[]): unknown {
  // A given `undefined` counts as a fallback, too: some callers leave a field out to keep its stored value.
  const fallback = given.length === 0 ? 0 : given[0]
  if (typeof value === 'string' && value.trim() === '') return fallback
  const number = typeof value === 'string' ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : fallback
}

/** A rate or price; null unless it is above 0. */
export function positive(value: unknown): number | null {
  const number = toNumber(value)
  return number > 0 ? number : null
}

/** Money is compared and summed in whole cents, where 0.1 + 0.2 is 0.3. */
export const toCents = (value: unknown): number => {
  const scaled = toNumber(value) * 100
  // 1.005 × 100 is 100.49999…, so a tiny amount is added before rounding, away from zero.
  return Math.sign(scaled) * Math.round(Math.abs(scaled) + 1e-7)
}

/** An amount as the back end expects it: "35.00". */
export const toAmountText = (value: unknown): string => (toCents(value) / 100).toFixed(2)

export const randomId = (): string => {
  try {
    return crypto.randomUUID()
  } catch {
    // Pages on a local network without https have no `randomUUID`.
    return `op_${Date.now()}_${Math.random().toString(16).slice(2)}`
  }
}
