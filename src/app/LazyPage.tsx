import { type ReactNode, Suspense } from 'react'
import { PageSpinner } from '@/ui/Spinner'

/** A place for a screen whose code may still be on its way. */
export function LazyPage({ children }: { children: ReactNode }) {
  return <Suspense fallback={<PageSpinner />}>{children}</Suspense>
}
