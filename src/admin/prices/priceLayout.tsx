import type { ReactNode } from 'react'

export const DOLLARS = { isCompact: true, sign: '$' } as const
/** A fraction, down to a tenth of a percent. */
export const COMMISSION = { isCompact: true, decimals: 3 } as const

/** Prices, and beside them what comes of them. */
export const PriceColumns = ({ children }: { children: ReactNode }) => (
  <div className="grid items-start gap-4 lg:grid-cols-[minmax(0,3fr)_minmax(0,2fr)]">
    {children}
  </div>
)

export const PriceFields = ({ children }: { children: ReactNode }) => (
  <div className="grid grid-cols-2 items-end gap-3 has-aria-invalid:items-start sm:grid-cols-3">
    {children}
  </div>
)
