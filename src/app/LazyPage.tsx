import { type ReactNode, Suspense } from 'react'
import { useLocation } from 'react-router'
import { PageSpinner } from '@/ui/Spinner'
import { ErrorBoundary } from './ErrorBoundary'

/** A place for a screen whose code may still be on its way. If it breaks, the frame stays. */
export function LazyPage({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  return (
    <ErrorBoundary resetKey={pathname}>
      <Suspense fallback={<PageSpinner />}>{children}</Suspense>
    </ErrorBoundary>
  )
}
