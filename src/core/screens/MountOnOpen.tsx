import { type ReactNode, Suspense, useState } from 'react'
import { Boundary, Broken } from '@/ui/Boundary'
import { DialogStandIn } from '@/ui/overlays/DialogStandIn'
import { Spinner } from '@/ui/Spinner'

/**
 * Mounts a dialog when it first opens, and keeps it mounted. So its code loads late, and typed text
 * survives while it is hidden. If the dialog breaks, the page below goes on.
 */
export function MountOnOpen({
  isOpen,
  onClose,
  children,
}: {
  isOpen: boolean
  /** Closes the dialog, also while it is loading or broken. */
  onClose: () => void
  children: ReactNode
}) {
  const [wasOpened, setWasOpened] = useState(isOpen)
  if (isOpen && !wasOpened) setWasOpened(true)
  if (!wasOpened) return null

  const giveUp = () => {
    onClose()
    setWasOpened(false)
  }
  const failure = () => (
    <DialogStandIn closeLabel="Cerrar" onClose={giveUp}>
      <Broken />
    </DialogStandIn>
  )
  const waiting = isOpen && (
    <DialogStandIn closeLabel="Dejar de esperar" onClose={onClose}>
      <Spinner className="size-8 text-accent" />
    </DialogStandIn>
  )
  return (
    <Boundary fallback={failure}>
      <Suspense fallback={waiting}>{children}</Suspense>
    </Boundary>
  )
}
