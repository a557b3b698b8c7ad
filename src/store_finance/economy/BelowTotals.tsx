import { type ReactNode, useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { whenIdle } from '@/core/screens/whenIdle'

/**
 * The charts and tables below the totals. On a first visit they are drawn later, to spare a cheap phone. On the
 * way back they are there at once, so that the browser finds the last scroll position.
 */
export function BelowTotals({ children }: { children: ReactNode }) {
  const { key } = useLocation()
  const [isDue, setIsDue] = useState(key !== 'default')
  useEffect(() => whenIdle(() => setIsDue(true)), [])
  return isDue && children
}
