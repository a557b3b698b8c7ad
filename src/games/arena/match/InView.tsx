import type { ReactNode } from 'react'

const comeIntoView = (place: HTMLElement | null) => place?.scrollIntoView()

/** Comes into view by itself: whoever reads the list of rooms meanwhile would miss it. */
export const InView = ({ children }: { children: ReactNode }) => (
  <div ref={comeIntoView} className="scroll-mt-[calc(var(--bar-top)+0.5rem)]">
    {children}
  </div>
)
