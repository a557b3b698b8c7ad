import { type ReactNode, Suspense, useState } from 'react'

/**
 * Mounts a dialog when it first opens and keeps it from then on, so that its code loads late and
 * what was typed in it survives being hidden.
 */
export function MountOnOpen({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const [wasOpened, setWasOpened] = useState(isOpen)
  if (isOpen && !wasOpened) setWasOpened(true)
  return wasOpened && <Suspense>{children}</Suspense>
}
