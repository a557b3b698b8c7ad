import { digitsOf } from '@/core/typedNumbers'

/** So many digits of two references seldom agree by chance. */
export const TELLING_DIGITS = 6

/** Some type a bank's reference without the zeros in front, others only its last digits. */
export function isSameReference(one: string, other: string): boolean {
  if (one === other) return true
  const [shorter, longer] = [one, other]
    .map((reference) => digitsOf(reference).replace(/^0+/, ''))
    .toSorted((a, b) => a.length - b.length) as [string, string]
  return shorter.length >= TELLING_DIGITS && longer.endsWith(shorter)
}
