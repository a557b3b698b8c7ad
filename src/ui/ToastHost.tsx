import { CircleCheck, CircleX } from 'lucide-react'
import { Toaster } from 'sonner'

/** Toasts from below stay clear of the navigation and of what floats above it. */
const OFFSET = { bottom: 'calc(var(--bar-bottom) + 5rem)' }

/** Where every toast appears; screens call sonner's `toast`. */
export function ToastHost() {
  return (
    <Toaster
      position="top-center"
      duration={2000}
      offset={OFFSET}
      mobileOffset={OFFSET}
      containerAriaLabel="Avisos"
      icons={{
        success: <CircleCheck className="size-5 text-good" />,
        error: <CircleX className="size-5 text-bad" />,
      }}
      toastOptions={{
        unstyled: true,
        classNames: {
          toast:
            'flex w-(--width) items-center gap-3 rounded-card border border-white/15 bg-veil/90 px-4 py-3 font-sans text-body text-white shadow-2xl backdrop-blur',
          actionButton:
            'ml-auto shrink-0 rounded-full bg-white/15 px-3 py-1.5 text-note font-semibold',
        },
      }}
    />
  )
}
