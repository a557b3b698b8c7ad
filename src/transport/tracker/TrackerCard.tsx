/*
 * Frames a tracker section: a heading row with an optional element at its right edge, then the
 * content, labelled by the title for screen readers.
 */
import type { ReactNode } from 'react'

export function TrackerCard({
  title,
  beside,
  children,
}: {
  title: string
  beside?: ReactNode
  children: ReactNode
}) {
  return (
    <section
      aria-label={title}
      className="grid grid-cols-1 gap-2 rounded-card border border-line p-4"
    >
      <div className="flex items-center justify-between gap-3">
        <h3 className="font-bold">{title}</h3>
        {beside}
      </div>
      {children}
    </section>
  )
}
