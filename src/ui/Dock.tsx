import type { ReactNode } from 'react'
import { createPlace } from './createPlace'
import { cx } from './cx'

const { Place, Fill } = createPlace()

const SPOTS = {
  above: 'order-0 flex basis-full justify-center *:w-full *:max-w-sm',
  start: 'order-1',
  middle: 'order-2 flex min-w-fit flex-1 justify-center *:w-full *:max-w-sm',
  end: 'order-3 flex flex-1 justify-end whitespace-nowrap',
  corner: 'order-4 ml-auto',
  /** A panel with a surface of its own, from edge to edge below all the others. */
  sheet: 'order-5 -mx-4 -mb-1.5 min-w-0 basis-[calc(100%+2rem)]',
}

/**
 * The one place of everything that floats, above the navigation. It ends the page, so the last row
 * scrolls clear of it; with more than its corner filled it is a bar, and nothing shows below it.
 */
export const Dock = () => (
  <Place
    className={cx(
      'pointer-events-none sticky bottom-(--bar-bottom) z-16 flex min-h-(--dock) flex-wrap items-center gap-2 border-t border-transparent px-4 py-1.5 empty:hidden print:hidden',
      'has-data-in-bar:pointer-events-auto has-data-in-bar:border-line has-data-in-bar:bg-panel',
    )}
  />
)

/** Puts a floating button, or a screen's bar of buttons, into the dock. */
export const Docked = ({ at, children }: { at: keyof typeof SPOTS; children: ReactNode }) => (
  <Fill>
    <div
      data-in-bar={at === 'corner' || at === 'sheet' ? undefined : ''}
      className={cx('pointer-events-auto relative', SPOTS[at])}
    >
      {children}
    </div>
  </Fill>
)
