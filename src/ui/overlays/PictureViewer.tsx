/*
 * Opens a dialog over the whole screen with a title, a counter and a `PictureStrip`. The outer
 * component handles closing, while the inner one holds the strip's state and lets the arrow keys
 * drive the same `show` as the strip's buttons. The owner keeps `isOpen`, so the viewer goes away
 * only once `onClose` has led it to pass false.
 */
import { Dialog as Base } from '@base-ui/react/dialog'
import { X } from 'lucide-react'
import type { KeyboardEvent } from 'react'
import { useCloseRequests } from './layers'
import { PictureButton, PictureStrip, usePictureStrip } from './PictureStrip'

interface PictureViewerProps {
  isOpen: boolean
  onClose: () => void
  /** Names what the pictures show. */
  name: string
  pictures: readonly string[]
  startAt?: number
}

/** Shows pictures on the whole screen. */
export function PictureViewer({ isOpen, onClose, ...props }: PictureViewerProps) {
  const closeBy = useCloseRequests(isOpen, onClose)
  return (
    <Base.Root open={isOpen} onOpenChange={(open, { event }) => open || closeBy(event)}>
      <Base.Portal>
        <Base.Popup
          className="fixed inset-0 z-50 bg-veil text-white transition-opacity duration-200 outline-none data-ending-style:opacity-0 data-starting-style:opacity-0"
          // A press beside the picture closes it as well.
          onClick={({ target }) => {
            // Arrows, dots and their icons lie within a `button`, so they don't close it; a press
            // on the title or the counter does.
            if (target instanceof Element && !target.closest('img, button')) onClose()
          }}
        >
          <Pictures {...props} />
        </Base.Popup>
      </Base.Portal>
    </Base.Root>
  )
}

/**
 * Its hook must run inside the popup, which mounts its content only while it is shown: that way
 * the strip exists when the layout effect first scrolls it to `startAt`.
 */
function Pictures({ name, pictures, startAt = 0 }: Omit<PictureViewerProps, 'isOpen' | 'onClose'>) {
  const state = usePictureStrip(pictures.length, startAt)
  const step = (event: KeyboardEvent) => {
    const by = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
    // Other keys give undefined here and keep their usual effect.
    if (!by) return
    // Otherwise the browser could also scroll a focused strip by itself.
    event.preventDefault()
    state.show(state.index + by)
  }
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- the arrow keys of the dialog
    <div onKeyDown={step} className="flex h-dvh flex-col">
      <div className="flex items-center gap-3 px-4 pt-[max(0.75rem,env(safe-area-inset-top))] pb-3">
        <div className="min-w-0 flex-1">
          <Base.Title className="truncate text-section">{name}</Base.Title>
          {pictures.length > 1 && (
            <p className="text-note text-white/70">
              Imagen {state.index + 1} de {pictures.length}
            </p>
          )}
        </div>
        <Base.Close
          render={
            <PictureButton label="Cerrar imagen">
              <X />
            </PictureButton>
          }
        />
      </div>
      <PictureStrip
        state={state}
        pictures={pictures}
        className="min-h-0 flex-1"
        renderPicture={(src) => (
          <div key={src} data-backdrop className="grid h-full place-items-center p-2 pb-10">
            <img src={src} alt={name} className="max-h-full max-w-full object-contain" />
          </div>
        )}
      />
    </div>
  )
}
