import { formatAmount } from '@/core/format'

/** "2,50 kg"; the figure alone for what has no unit. */
export const withUnit = (quantity: unknown, unit: string | null | undefined): string =>
  unit ? `${formatAmount(quantity)} ${unit}` : formatAmount(quantity)
