import { type ReactNode, Suspense } from 'react'
import { useLocation } from 'react-router'
import { PageSpinner } from '@/ui/Spinner'
import { ErrorBoundary } from './ErrorBoundary'

/** Shows a screen once its code has loaded. If the screen breaks, the frame around it stays. */
export function LazyPage({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  return (
    <ErrorBoundary resetKey={pathname}>
      <Suspense fallback={<PageSpinner />}>{children}</Suspense>
    </ErrorBoundary>
  )
}
