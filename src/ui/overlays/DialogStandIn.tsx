import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { IconButton } from '@/ui/IconButton'
import { useOwnLayer } from './layers'

/**
 * A light dialog for while the real one can't show. It ignores presses beside it: mostly they are a
 * second tap.
 */
export function DialogStandIn({
  closeLabel,
  onClose,
  children,
}: {
  closeLabel: string
  onClose: () => void
  children: ReactNode
}) {
  useOwnLayer(true, onClose)
  return createPortal(
    <div className="fixed inset-0 z-40 flex items-end justify-center bg-veil/70 sm:items-center">
      <div className="relative grid min-h-56 w-full animate-appear place-content-center justify-items-center gap-3 rounded-t-[28px] border border-line bg-panel p-8 text-center sm:max-w-md sm:rounded-[24px]">
        <span className="absolute top-4 right-4">
          <IconButton label={closeLabel} icon={<X />} onClick={onClose} />
        </span>
        {children}
      </div>
    </div>,
    document.body,
  )
}
