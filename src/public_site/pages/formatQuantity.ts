import { formatAmount, formatCount } from '@/core/format'
import { toNumber } from '@/core/numbers'

/** An amount within a sentence: "1.250", with decimals only if it has any. */
export const formatQuantity = (value: unknown): string =>
  Number.isInteger(toNumber(value)) ? formatCount(value) : formatAmount(value)
