/*
 * Gives the reports a common frame: a heading with an optional note and aside, and below it the
 * content of one read. Loaded decides between the skeleton, a failure and the children, so the
 * heading stays in place in each case. Nothing is the matching text for a report without entries.
 */
import type { ReactNode } from 'react'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Loaded, type Read } from '@/ui/lists/Loaded'
import { Skeleton } from '@/ui/Skeleton'

/** A card with one report. It also says if that can't be read. */
export function Panel<Data>({
  title,
  note,
  aside,
  read,
  failure,
  className,
  height = 'h-48',
  children,
}: {
  title: string
  note?: string
  aside?: ReactNode
  read: Read<Data>
  /**
   * Takes the place of the usual failure message, for a caller that knows the reason.
   */
  failure?: string
  className?: string
  /** The approximate height of the content, kept free while it loads. */
  height?: string
  /**
   * A function, so that the content is built only from data that has been read.
   */
  children: (data: Data) => ReactNode
}) {
  return (
    <Card
      role="group"
      aria-label={title}
      className={cx('grid min-w-0 grid-cols-1 content-start gap-4', className)}
    >
      <div className="flex flex-wrap items-start gap-x-4">
        <div className="min-w-[8ch] flex-1">
          <h3 className="font-bold">{title}</h3>
          {note && <p className="text-note text-faint">{note}</p>}
        </div>
        <div className="ml-auto text-right text-note text-soft">{aside}</div>
      </div>
      <Loaded {...{ read, failure }} skeleton={<Skeleton className={height} />}>
        {children}
      </Loaded>
    </Card>
  )
}

export const Nothing = ({ children }: { children: string }) => (
  <p className="py-12 text-center text-soft">{children}</p>
)
