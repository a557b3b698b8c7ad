import type { ReactNode } from 'react'

/** A short text that is readable on any picture. */
export const PictureChip = ({ children }: { children: ReactNode }) => (
  <span className="inline-flex w-fit items-center gap-1.5 rounded-full border border-white/15 bg-veil/75 px-2.5 py-1 text-note font-semibold text-white [&>svg]:size-3.5">
    {children}
  </span>
)
