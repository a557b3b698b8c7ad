import { Popover as Base } from '@base-ui/react/popover'
import { type ReactElement, type ReactNode, useRef, useState } from 'react'
import { useCloseRequests } from './layers'

/** A few controls that open from a button (`trigger`). They exist only while it is open. */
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
  /** Opens it also when a mouse rests on the button. */
  opensOnHover?: boolean
  /** For a popover whose code was loaded by the press on its button. */
  startsOpen?: boolean
  /** Opens it above the button, where there is room. */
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
            // The focus goes to the first field, or to the popover itself while its choices are
            // still loading: from a button, Tab would skip them.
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
