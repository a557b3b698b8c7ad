import { formatBs, formatUsd } from '@/core/format'
import type { KnownRates } from '@/store/money/rates'

/** A price as it is said at the counter: in bolívares, or in dollars until their rate is known. */
export const spokenPrice = (dollars: number, { bs }: KnownRates): string =>
  bs === null ? formatUsd(dollars) : formatBs(dollars * bs)
