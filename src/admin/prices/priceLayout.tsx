import type { ReactNode } from 'react'
import { Notice } from '@/ui/Badge'

export const DOLLARS = { isCompact: true, sign: '$' } as const
/** A fraction with three decimals: a tenth of a percent. */
export const COMMISSION = { isCompact: true, decimals: 3 } as const

/** Two columns: the prices, and their simulator. */
export const PriceColumns = ({ children }: { children: ReactNode }) => (
  <div className="grid items-start gap-4 lg:grid-cols-[minmax(0,3fr)_minmax(0,2fr)]">
    {children}
  </div>
)

/** Says in a simulator that changes in the form beside it don't count yet. */
export const SavedPricesOnly = () => (
  <Notice>Cotiza con los precios guardados, sin los cambios que aún no guardaste.</Notice>
)

export const PriceFields = ({ children }: { children: ReactNode }) => (
  <div className="grid grid-cols-2 items-end gap-3 has-aria-invalid:items-start sm:grid-cols-3">
    {children}
  </div>
)
