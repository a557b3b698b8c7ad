import { type ReactNode, useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { whenIdle } from '@/core/screens/whenIdle'

/**
 * The charts and tables below the totals. On a first visit they are drawn later, as a cheap phone needs
 * time for them. When the user returns they are there at once, so that the browser can restore the scroll
 * position.
 */
export function BelowTotals({ children }: { children: ReactNode }) {
  const { key } = useLocation()
  const [isDue, setIsDue] = useState(key !== 'default')
  useEffect(() => whenIdle(() => setIsDue(true)), [])
  return isDue && children
}
