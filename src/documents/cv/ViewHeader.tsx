/*
 * Draws the top row of a view: the way back, a title cut to one line, and what the caller adds at
 * the end.
 */
import { ArrowLeft } from 'lucide-react'
import type { ReactNode } from 'react'
import { IconButton } from '@/ui/IconButton'
import { Spinner } from '@/ui/Spinner'

export const ViewHeader = ({
  title,
  note,
  onBack,
  isLeaving = false,
  children,
}: {
  title: string
  /**
   * Undefined leaves the line out; null or an empty text keeps its height, so the header doesn't
   * jump.
   */
  note?: ReactNode
  onBack: () => void
  isLeaving?: boolean
  children?: ReactNode
}) => (
  <div className="flex items-center gap-3">
    <IconButton
      label="Volver"
      icon={isLeaving ? <Spinner /> : <ArrowLeft />}
      disabled={isLeaving}
      onClick={onBack}
    />
    <div className="min-w-0 flex-1">
      <h1 className="truncate text-section sm:text-title">{title}</h1>
      {note !== undefined && <p className="h-lh truncate text-note text-soft">{note}</p>}
    </div>
    {children}
  </div>
)
