import type { ReactNode } from 'react'
import { cx } from './cx'

/** The head of a tab on a work screen: its name, with its buttons on the right. */
export function TabTitle({
  title,
  note,
  children,
}: {
  title: ReactNode
  note?: ReactNode
  children?: ReactNode
}) {
  return (
    <div className="flex min-h-9 flex-wrap items-center justify-between gap-x-4 gap-y-2">
      <div className={cx('min-w-0', Boolean(note) && 'flex-1 basis-60')}>
        <h2 className="text-title">{title}</h2>
        {note && <p className="text-note text-soft">{note}</p>}
      </div>
      {children && <div className="flex flex-wrap items-center gap-2">{children}</div>}
    </div>
  )
}
