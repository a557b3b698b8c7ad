import type { ReactNode } from 'react'
import { Card } from './Card'

/** A card of a tab: its title, at most one thing beside it, and its content. */
export const TitledCard = ({
  title,
  note,
  beside,
  children,
}: {
  title: string
  note?: ReactNode
  beside?: ReactNode
  children: ReactNode
}) => (
  <Card role="group" aria-label={title} className="@container flex min-w-0 flex-col gap-4">
    <div className="grid gap-1">
      <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-2">
        <h3 className="text-section">{title}</h3>
        {beside}
      </div>
      {note && <p className="text-note wrap-anywhere text-soft">{note}</p>}
    </div>
    {children}
  </Card>
)

/** What stands in a card for rows that are loading, or that don't exist. */
export const QuietLine = ({ children }: { children: ReactNode }) => (
  <p className="py-3 text-soft">{children}</p>
)
