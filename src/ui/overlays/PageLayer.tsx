import { Dialog as Base } from '@base-ui/react/dialog'
import type { ReactNode } from 'react'
import { useCloseRequests } from './layers'

/**
 * Panels over the page, below the frame's header and navigation: users can change pages while it
 * stays open. Escape closes it, and so does a press beside the panels.
 */
export function PageLayer({
  isOpen,
  label,
  onClose,
  children,
}: {
  isOpen: boolean
  label: string
  onClose: () => void
  children: ReactNode
}) {
  const closeBy = useCloseRequests(isOpen, onClose)
  return (
    <Base.Root
      open={isOpen}
      modal={false}
      // A press on the navigation counts as outside too, but leaves the layer open.
      disablePointerDismissal
      onOpenChange={(open, { event }) => open || closeBy(event)}
    >
      <Base.Portal>
        <Base.Backdrop data-backdrop className="fixed inset-0 z-15 bg-veil/70" onClick={onClose} />
        <Base.Popup
          aria-label={label}
          className="no-scrollbar pointer-events-none fixed inset-x-0 top-(--bar-top) bottom-(--bar-bottom) z-15 overflow-y-auto overscroll-contain p-4 pb-20 outline-none lg:px-6"
        >
          <div className="grid animate-appear gap-3 *:pointer-events-auto sm:ml-auto sm:max-w-md">
            {children}
          </div>
        </Base.Popup>
      </Base.Portal>
    </Base.Root>
  )
}
