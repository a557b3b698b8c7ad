import type { ReactNode } from 'react'

/** The small buttons above a list. On a phone they take one line, which scrolls sideways. */
export const ToolRow = ({ children }: { children: ReactNode }) => (
  <div className="no-scrollbar -m-1 flex gap-2 overflow-x-auto p-1 *:shrink-0 md:flex-wrap">
    {children}
  </div>
)
