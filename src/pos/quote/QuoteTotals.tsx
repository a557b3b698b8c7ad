/*
 * Adds up the lines in whole cents and shows the total in bolívares and dollars, or in dollars
 * only while the rate is null.
 */
import { formatBs } from '@/core/format'
import { Figures } from '@/ui/Figures'
import { centsOf, inUsd, type QuoteLine } from './quoteLines'

export function QuoteTotals({
  lines,
  bsPerUsd,
}: {
  lines: readonly QuoteLine[]
  bsPerUsd: number | null
}) {
  const total = centsOf(...lines)
  const inBs = bsPerUsd !== null && {
    label: 'Total cotización (Bs)',
    value: formatBs((total / 100) * bsPerUsd),
    isTotal: true,
  }
  // Dollars are the main total only without a rate.
  const dollars = { label: 'Total cotización (USD)', value: inUsd(total), isTotal: !inBs }
  return <Figures figures={inBs ? [inBs, dollars] : [dollars]} />
}
