import { formatAmount, formatCount } from '@/core/format'
import { toNumber } from '@/core/numbers'

/** An amount inside a sentence: "1.250", with decimals only when it has some. */
export const formatQuantity = (value: unknown): string =>
  Number.isInteger(toNumber(value)) ? formatCount(value) : formatAmount(value)
