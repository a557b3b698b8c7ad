import { type ReactNode, Suspense, useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { Boundary } from '@/ui/Boundary'
import { whenIdle } from './whenIdle'

/** Something the page can do without: it comes after the screen, and leaves if it breaks. */
export function Extra({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  const [isDue, setIsDue] = useState(false)
  useEffect(() => whenIdle(() => setIsDue(true)), [])
  return (
    <Boundary fallback={() => null} resetKey={pathname}>
      <Suspense>{isDue && children}</Suspense>
    </Boundary>
  )
}
