import type { ReactNode } from 'react'

/** A section's title, with its figure or buttons beside it. */
export const SectionHead = ({
  title,
  note,
  children,
}: {
  title: ReactNode
  note?: ReactNode
  children?: ReactNode
}) => (
  <header className="mb-4 flex flex-wrap items-center justify-between gap-x-4 gap-y-2">
    <div className="min-w-0 flex-1 basis-44">
      <h1 className="text-title">{title}</h1>
      {note && <p className="text-soft">{note}</p>}
    </div>
    {children}
  </header>
)
