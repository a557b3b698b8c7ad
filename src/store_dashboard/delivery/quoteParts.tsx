/*
 * Formats quoted numbers and lays them out as a list of figures, alike for both quote cards. A
 * value that cannot be read as a number becomes N/D, so the cards can pass quote fields on
 * unchecked.
 */
import type { ReactNode } from 'react'
import { formatAmount, formatFires } from '@/core/format'
import { toNumber } from '@/core/numbers'

export const distanceText = (km: unknown) =>
  `${toNumber(km, null) === null ? 'N/D' : formatAmount(km)} km`
export const fareText = (fires: unknown) =>
  toNumber(fires, null) === null ? 'N/D' : formatFires(fires)

/**
 * An empty text renders nothing, so callers can pass their error state as it is.
 */
export const QuoteError = ({ children }: { children: string }) =>
  children && (
    <p role="alert" className="text-bad">
      {children}
    </p>
  )

export const QuoteFigures = ({ children }: { children: ReactNode }) => (
  <dl className="grid gap-3 border-t border-line pt-4 sm:grid-cols-3">{children}</dl>
)

/**
 * A false child, as left by a failed && condition, adds no second dd.
 */
export const QuoteFigure = ({
  label,
  value,
  children,
}: {
  label: string
  value: ReactNode
  children?: ReactNode
}) => (
  <div className="grid content-start gap-1">
    <dt className="text-note font-medium text-soft">{label}</dt>
    <dd className="text-section">{value}</dd>
    {children && <dd className="grid gap-1 text-note text-soft">{children}</dd>}
  </div>
)
