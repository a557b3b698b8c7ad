import { useState } from 'react'
import { useTimeout } from '@/ui/useTimeout'

/** The value once it hasn't changed for `ms`, as for a search after typing. */
export function useSettled<T>(value: T, ms: number): T {
  const [settled, setSettled] = useState(value)
  useTimeout(ms, () => setSettled(value), value)
  return settled
}
