import type { ReactNode } from 'react'

/** A row's notes, one below the other. Empty ones take no room. */
export const Lines = ({ of }: { of: ReactNode[] }) =>
  of.filter(Boolean).map((line, index) => (
    <span key={index} className="block">
      {line}
    </span>
  ))
