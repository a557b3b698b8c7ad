import type { ReactNode } from 'react'
import { MARKERS } from '../map/markers'

interface TripStopProps {
  end: 'from' | 'to'
  label?: string
  /** A link to the place, at the right edge. */
  link?: ReactNode
  children: ReactNode
}

/** One end of a trip, with the dot that marks it on the map. */
export function TripStop({ end, label, link, children }: TripStopProps) {
  return (
    <div className="flex items-center gap-3">
      <span className="size-2.5 shrink-0 rounded-full" style={{ background: MARKERS[end].color }} />
      <p className="min-w-0 flex-1 wrap-anywhere">
        <span className="block text-note text-faint">
          {label ?? (end === 'from' ? 'Origen' : 'Destino')}
        </span>
        {children}
      </p>
      {link}
    </div>
  )
}
