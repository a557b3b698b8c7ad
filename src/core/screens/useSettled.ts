import { useState } from 'react'
import { useTimeout } from '@/ui/useTimeout'

/** The value once it hasn't changed for `ms`: for a search that waits until the typing pauses. */
export function useSettled<T>(value: T, ms: number): T {
  const [settled, setSettled] = useState(value)
  useTimeout(ms, () => setSettled(value), value)
  return settled
}
