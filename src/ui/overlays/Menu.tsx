import { Menu as Base } from '@base-ui/react/menu'
import { type ReactElement, type ReactNode, useState } from 'react'
import { cx } from '@/ui/cx'
import { useCloseRequests } from './layers'

export interface MenuItem {
  label: ReactNode
  icon?: ReactNode
  isDangerous?: boolean
  disabled?: boolean
  onSelect: () => void
}

/** A list of actions that opens from a button (`trigger`). */
export function Menu({
  trigger,
  title,
  items,
  align = 'end',
  startsOpen = false,
}: {
  trigger: ReactElement
  /** A quiet line above the items. */
  title?: string
  items: MenuItem[]
  /** The edge of the button with which the menu lines up. */
  align?: 'start' | 'end'
  /** For a menu whose code was loaded by the press on its button. */
  startsOpen?: boolean
}) {
  const [isOpen, setIsOpen] = useState(startsOpen)
  const closeBy = useCloseRequests(isOpen, () => setIsOpen(false))
  return (
    <Base.Root
      open={isOpen}
      onOpenChange={(open, { event }) => (open ? setIsOpen(true) : closeBy(event))}
    >
      <Base.Trigger render={trigger} />
      <Base.Portal>
        <Base.Positioner sideOffset={6} align={align} collisionPadding={12} className="z-50">
          <Base.Popup className="min-w-48 rounded-field border border-line bg-panel p-1.5 shadow-2xl transition-opacity duration-150 outline-none data-ending-style:opacity-0 data-starting-style:opacity-0">
            {title && <div className="px-3 py-2 text-note text-soft">{title}</div>}
            {items.map((item, index) => (
              <Base.Item
                key={index}
                disabled={item.disabled}
                onClick={item.onSelect}
                className={cx(
                  'flex min-h-11 cursor-pointer items-center gap-3 rounded-lg px-3 outline-none [&>svg]:size-5',
                  'data-disabled:pointer-events-none data-disabled:opacity-50 data-highlighted:bg-raised',
                  item.isDangerous ? 'text-bad' : 'text-ink [&>svg]:text-soft',
                )}
              >
                {item.icon}
                {item.label}
              </Base.Item>
            ))}
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}
