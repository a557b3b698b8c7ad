import { type ReactNode, Suspense } from 'react'
import { Boundary } from '@/ui/Boundary'
import { ListSkeleton } from '@/ui/Skeleton'
import { Sentence } from './ProfileSection'

/** A section that few users have. Its code loads only for them, and the page doesn't wait for it. */
export const LateSection = ({ isShown, children }: { isShown: boolean; children: ReactNode }) =>
  isShown && (
    <Boundary
      fallback={() => <Sentence>No pudimos mostrar esta sección. Recarga la página.</Sentence>}
    >
      <Suspense fallback={<ListSkeleton />}>{children}</Suspense>
    </Boundary>
  )
