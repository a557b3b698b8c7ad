import { type ReactNode, Suspense } from 'react'
import { useLocation } from 'react-router'
import { Boundary } from '@/core/Boundary'

/** Something the frame can do without: it comes when its code does, and leaves if it breaks. */
export function Extra({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  return (
    <Boundary fallback={() => null} resetKey={pathname}>
      <Suspense>{children}</Suspense>
    </Boundary>
  )
}
