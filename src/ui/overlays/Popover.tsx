import { Popover as Base } from '@base-ui/react/popover'
import { type ReactElement, type ReactNode, useRef, useState } from 'react'
import { useCloseRequests } from './closeRequests'

/** A few controls that open from a button (`trigger`); they live only while it is open. */
export function Popover({
  label,
  trigger,
  opensOnHover,
  startsOpen = false,
  opensAbove = false,
  children,
}: {
  label: string
  trigger: ReactElement
  /** A pointer that rests on the button opens it too. */
  opensOnHover?: boolean
  /** For a popover whose code was loaded by the press that asks for it. */
  startsOpen?: boolean
  /** Where there is room for it. */
  opensAbove?: boolean
  children: (close: () => void) => ReactNode
}) {
  const [isOpen, setIsOpen] = useState(startsOpen)
  const popup = useRef<HTMLDivElement>(null)
  const close = () => setIsOpen(false)
  const closeBy = useCloseRequests(isOpen, close)
  return (
    <Base.Root
      open={isOpen}
      onOpenChange={(open, { event }) => (open ? setIsOpen(true) : closeBy(event))}
    >
      <Base.Trigger render={trigger} openOnHover={opensOnHover} />
      <Base.Portal>
        <Base.Positioner
          side={opensAbove ? 'top' : 'bottom'}
          sideOffset={6}
          align="end"
          collisionPadding={12}
          className="z-50"
        >
          <Base.Popup
            ref={popup}
            aria-label={label}
            // Choices that are still being read come before the buttons: Tab would pass them by.
            initialFocus={() => Boolean(popup.current?.querySelector('input')) || popup.current}
            className="max-h-(--available-height) w-92 max-w-(--available-width) overflow-y-auto rounded-card border border-line bg-panel p-4 shadow-2xl transition-opacity duration-150 outline-none data-ending-style:opacity-0 data-starting-style:opacity-0"
          >
            {children(close)}
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}
