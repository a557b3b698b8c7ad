import type { ReactNode } from 'react'

const comeIntoView = (place: HTMLElement | null) => place?.scrollIntoView()

/** Scrolls itself into view, as it appears above the list that the player may be reading. */
export const InView = ({ children }: { children: ReactNode }) => (
  <div ref={comeIntoView} className="scroll-mt-[calc(var(--bar-top)+0.5rem)]">
    {children}
  </div>
)
