/*
 * Lays out the quote for the picture that becomes the PDF, and stays out of sight meanwhile. The
 * outer box has no height and hides its overflow, while the inner one keeps its full size; with
 * display none there would be nothing to measure or draw. Screen readers skip it, since the dialog
 * already lists the same lines.
 */
import type { Ref } from 'react'
import { useToday } from '@/core/dates/countdown'
import { formatBs, formatDate } from '@/core/format'
import { type QuoteLine, spokenLine } from './quoteLines'
import { QuoteTotals } from './QuoteTotals'

/** The quote as its customer gets it: on white and as wide as a page, on any screen. */
export function QuoteSheet({
  ref,
  storeName,
  lines,
  bsPerUsd,
}: {
  /**
   * Belongs on the inner box: the outer one is 0 high, so a picture of it would be empty.
   */
  ref: Ref<HTMLDivElement>
  storeName: string
  lines: readonly QuoteLine[]
  bsPerUsd: number | null
}) {
  const today = useToday()
  return (
    <div aria-hidden className="h-0 overflow-hidden">
      <div
        ref={ref}
        data-theme="white-sky"
        className="grid w-180 gap-4 bg-panel px-12 py-4 text-ink"
      >
        <div>
          <p className="text-title wrap-anywhere">{storeName}</p>
          <p className="text-soft">
            {formatDate(today)}
            {bsPerUsd !== null && ` • Tasa: ${formatBs(bsPerUsd)} por dólar`}
          </p>
        </div>
        <p className="text-section">Detalle de cotización</p>
        <ul className="divide-y divide-line">
          {lines.map((line) => (
            <li key={line.product.id} className="flex items-baseline gap-4 py-2">
              <span className="min-w-8 text-right font-semibold">{line.quantity} ×</span>
              <span className="min-w-0 flex-1 wrap-anywhere">{line.product.name}</span>
              <span>{spokenLine(line, bsPerUsd)}</span>
            </li>
          ))}
        </ul>
        <QuoteTotals {...{ lines, bsPerUsd }} />
      </div>
    </div>
  )
}
