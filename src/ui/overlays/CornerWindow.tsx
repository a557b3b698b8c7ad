import { Dialog as Base } from '@base-ui/react/dialog'
import { type ReactNode, useId, useRef, useState } from 'react'
import { cx } from '@/ui/cx'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { LayerId, topLayer, useCloseRequests, useIsCovered } from './layers'

/** It ends above the dock, whose buttons stay in use. */
const IN_CORNER = cx(
  'right-4 bottom-(--below) w-100 rounded-[24px] border [--below:calc(var(--bar-bottom)+var(--dock)+0.5rem)]',
  'h-[min(31.25rem,calc(100dvh-var(--bar-top)-var(--below)-1rem))]',
)

const CLOSED = { isOpen: false, isOverAll: false, round: 0 }

/** The state of a corner window, and the functions that open and close it. */
export function useCornerWindow() {
  const [{ isOpen, isOverAll, round }, setState] = useState(CLOSED)
  const id = `${useId()}${round}`
  const isCovered = useIsCovered(id)
  return {
    id,
    isOpen,
    isOverAll,
    /** Open, and not covered by a dialog. */
    isInSight: isOpen && !isCovered,
    open: () => setState((held) => ({ ...held, isOpen: true, isOverAll: false })),
    /** Opens it above all open dialogs, which stay. */
    openOverAll: () => {
      const isOver = topLayer() !== undefined
      // The layer that opened last is on top, so a covered window opens again. This reads the
      // newest state: the page may just have closed it.
      setState((held) =>
        held.isOpen && !isCovered
          ? held
          : { isOpen: true, isOverAll: isOver, round: held.round + 1 },
      )
    },
    close: () => setState((held) => ({ ...held, isOpen: false })),
  }
}

/** A window in the corner of a desktop, used beside the page; on a phone it covers the page. */
export function CornerWindow({
  of: { id, isOpen, isOverAll, close },
  label,
  children,
}: {
  of: ReturnType<typeof useCornerWindow>
  label: string
  children: ReactNode
}) {
  // A phone on its side is wide, but so low that a window in its corner would have no room.
  const isPhone = useMediaQuery('(width < 48rem), (height < 30rem)', { noSsr: true })
  const hasKeyboard = useMediaQuery('(pointer: fine)', { noSsr: true })
  const popup = useRef<HTMLDivElement>(null)
  const isModal = isPhone || isOverAll
  const closeBy = useCloseRequests(isOpen, close, { id, isBeside: !isModal })
  return (
    <Base.Root
      key={id}
      open={isOpen}
      onOpenChange={(open, { event }) => open || closeBy(event)}
      modal={isModal}
      disablePointerDismissal
    >
      <Base.Portal>
        <Base.Popup
          ref={popup}
          aria-label={label}
          // Never on a button: an Enter after a typed answer would press it.
          initialFocus={() =>
            (hasKeyboard && popup.current?.querySelector('textarea')) || popup.current
          }
          data-covers-page={isPhone || undefined}
          // A link opens a page, which the window would cover on a phone.
          onClick={({ target }) => {
            if (isPhone && (target as Element).closest('a')) close()
          }}
          className={cx(
            isOverAll ? 'z-40' : 'z-20',
            'fixed flex flex-col overflow-hidden border-line bg-panel shadow-2xl outline-none print:hidden',
            'transition-[translate,opacity] duration-200 ease-out data-ending-style:translate-y-8 data-ending-style:opacity-0 data-starting-style:translate-y-8 data-starting-style:opacity-0',
            isPhone
              ? 'inset-x-0 bottom-0 h-dvh pb-[env(safe-area-inset-bottom)] [body:has([data-offline])_&]:pt-6'
              : IN_CORNER,
          )}
        >
          <LayerId value={id}>{children}</LayerId>
        </Base.Popup>
      </Base.Portal>
    </Base.Root>
  )
}
