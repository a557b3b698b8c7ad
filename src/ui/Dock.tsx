import type { ReactNode } from 'react'
import { createPlace } from './createPlace'
import { cx } from './cx'

const bar = createPlace()
const corner = createPlace()

const SPOTS = {
  above: 'order-0 flex basis-full justify-center *:w-full *:max-w-sm',
  middle: 'order-2 flex min-w-fit flex-1 justify-center *:w-full *:max-w-sm',
  end: 'order-3 flex flex-1 justify-end sm:whitespace-nowrap',
  /** A panel from edge to edge, below all the others. */
  sheet: 'order-4 -mx-4 -mb-1.5 min-w-0 basis-[calc(100%+2rem)]',
}

/**
 * The bar above the navigation that holds everything that floats. It ends the page, so it never
 * covers the last row.
 */
export const Dock = ({ className }: { className?: string }) => (
  <bar.Place
    className={cx(
      'pointer-events-none sticky bottom-(--bar-bottom) z-16 flex min-h-(--dock) flex-wrap items-center gap-2 border-t border-transparent px-4 py-1.5 empty:hidden sideways:in-data-night:hidden print:hidden',
      'has-data-in-bar:pointer-events-auto has-data-in-bar:border-line has-data-in-bar:bg-panel lg:has-data-in-bar:pr-(--corner)',
      className,
    )}
  />
)

/**
 * The bottom right corner, for one round button. On a phone it ends the navigation: no spot above
 * the page is free there. On a desktop the page leaves a margin for it (`--corner`).
 */
export const DockCorner = () => (
  <corner.Place className="grid w-14 shrink-0 place-items-center lg:fixed lg:right-0 lg:bottom-0 lg:h-(--dock) lg:w-(--corner)" />
)

export const InDockCorner = ({ children }: { children: ReactNode }) => (
  <corner.Fill>
    <div className="relative">{children}</div>
  </corner.Fill>
)

/** Puts a floating button, or a screen's bar of buttons, into the dock. */
export const Docked = ({ at, children }: { at: keyof typeof SPOTS; children: ReactNode }) => (
  <bar.Fill>
    <div
      data-in-bar={at === 'sheet' ? undefined : ''}
      className={cx('pointer-events-auto relative', SPOTS[at])}
    >
      {children}
    </div>
  </bar.Fill>
)
