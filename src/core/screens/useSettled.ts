import { useState } from 'react'
import { useTimeout } from '@/ui/useTimeout'

/** The value as it stood once it hadn't changed for `ms`: for asking after somebody has typed. */
export function useSettled<T>(value: T, ms: number): T {
  const [settled, setSettled] = useState(value)
  useTimeout(ms, () => setSettled(value), value)
  return settled
}
