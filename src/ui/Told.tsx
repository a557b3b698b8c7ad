import { type ReactNode, useState } from 'react'
import { useTimeout } from './useTimeout'

/** A new screen's title is read aloud first. */
const AFTER_TITLE_MS = 500

/**
 * The text of a `status` that may appear together with it, such as whose turn it is in a game that
 * opens. Not all screen readers notice a `status` that is new, so its text follows later.
 */
export function Told({ children }: { children: ReactNode }) {
  const [isTold, setIsTold] = useState(false)
  useTimeout(AFTER_TITLE_MS, () => setIsTold(true))
  return <span aria-hidden={!isTold}>{children}</span>
}
