import { type ReactNode, useState } from 'react'
import { useTimeout } from './useTimeout'

/** A new screen's title is read aloud first. */
const AFTER_TITLE_MS = 500

/**
 * For the words of a `status` that may come together with it, as the first turn of a game does: not every
 * screen reader listens to a place that wasn't there before, so they follow it.
 */
export function Told({ children }: { children: ReactNode }) {
  const [isTold, setIsTold] = useState(false)
  useTimeout(AFTER_TITLE_MS, () => setIsTold(true))
  return <span aria-hidden={!isTold}>{children}</span>
}
