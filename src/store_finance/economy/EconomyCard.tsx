import type { ReactNode } from 'react'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'

/** Has the same heading as an `ExportableCard`: title and note on one line. */
export const EconomyCard = ({
  title,
  note,
  tag,
  children,
}: {
  title: string
  note?: string
  tag?: string
  children: ReactNode
}) => (
  <Card role="group" aria-label={title} className="flex min-w-0 flex-col gap-3">
    <div className="flex items-center justify-between gap-3">
      <h3 className="font-bold">
        {title}{' '}
        {note && <span className="inline-block text-note font-normal text-faint">{note}</span>}
      </h3>
      {tag && <Badge>{tag}</Badge>}
    </div>
    {children}
  </Card>
)
