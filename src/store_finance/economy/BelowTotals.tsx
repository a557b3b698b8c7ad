import { type ReactNode, useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { whenIdle } from '@/core/screens/whenIdle'

/**
 * The charts and tables below the totals: where a visit begins, a cheap phone draws them after these.
 * Whoever comes back finds all at once, or the browser couldn't lead them to where they had been.
 */
export function BelowTotals({ children }: { children: ReactNode }) {
  const { key } = useLocation()
  const [isDue, setIsDue] = useState(key !== 'default')
  useEffect(() => whenIdle(() => setIsDue(true)), [])
  return isDue && children
}
