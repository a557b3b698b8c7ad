import type { ReactNode } from 'react'
import { createPlace } from './createPlace'
import { useMediaQuery } from './useMediaQuery'

const { Place, Fill } = createPlace()

/** The free middle of the frame's header, which `WorkHeader` fills. */
export const WorkHeaderPlace = () => <Place className="min-w-0 flex-1 lg:px-3" />

/** A work screen's title and buttons: in the frame's header where they fit, else right here. */
export function WorkHeader({
  title,
  note,
  start,
  children,
}: {
  title: ReactNode
  note?: ReactNode
  /** Stands before the title: a way back, a logo. */
  start?: ReactNode
  /** The screen's buttons. */
  children?: ReactNode
}) {
  const isDesktop = useMediaQuery('(width >= 64rem)', { noSsr: true })
  const content = (
    <div className="flex items-center gap-3 max-lg:mb-4 max-lg:flex-wrap">
      {start}
      <div className="min-w-0 flex-1 basis-40">
        <h1 className="truncate text-section">{title}</h1>
        {note && <p className="truncate text-note text-soft">{note}</p>}
      </div>
      {children && (
        <div className="flex items-center gap-2 max-lg:flex-wrap lg:shrink-0">{children}</div>
      )}
    </div>
  )
  return isDesktop ? <Fill>{content}</Fill> : content
}
