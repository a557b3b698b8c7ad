import type { ReactNode } from 'react'
import { Card } from '@/ui/Card'

/** A card of this section: its title with what it is about, and at most one control beside it. */
export const PriceCard = ({
  title,
  note,
  beside,
  children,
}: {
  title: string
  note: ReactNode
  beside?: ReactNode
  children: ReactNode
}) => (
  <Card role="group" aria-label={title} className="grid min-w-0 gap-4">
    <div className="flex items-start justify-between gap-4">
      <div className="min-w-0">
        <h2 className="text-section">{title}</h2>
        <p className="text-note wrap-anywhere text-soft">{note}</p>
      </div>
      {beside}
    </div>
    {children}
  </Card>
)

/** Prices, and beside them what comes of them. */
export const PriceColumns = ({ children }: { children: ReactNode }) => (
  <div className="grid items-start gap-4 lg:grid-cols-[minmax(0,3fr)_minmax(0,2fr)]">
    {children}
  </div>
)

export const PriceFields = ({ children }: { children: ReactNode }) => (
  <div className="grid grid-cols-2 items-end gap-3 sm:grid-cols-3">{children}</div>
)
