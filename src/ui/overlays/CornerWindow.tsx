import { Dialog as Base } from '@base-ui/react/dialog'
import { type ReactNode, useId, useRef, useState } from 'react'
import { cx } from '@/ui/cx'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { LayerId, topLayer, useCloseRequests, useIsCovered } from './closeRequests'

/** Above the dock, whose buttons are used beside it. */
const IN_CORNER = cx(
  'right-4 bottom-(--below) w-100 rounded-[24px] border [--below:calc(var(--bar-bottom)+var(--dock)+0.5rem)]',
  'h-[min(31.25rem,calc(100dvh-var(--bar-top)-var(--below)-1rem))]',
)

const CLOSED = { isOpen: false, isOverAll: false, round: 0 }

/** What a corner's window needs to know, and what is done with it. */
export function useCornerWindow() {
  const [{ isOpen, isOverAll, round }, setState] = useState(CLOSED)
  const id = `${useId()}${round}`
  const isCovered = useIsCovered(id)
  return {
    id,
    isOpen,
    isOverAll,
    /** Open, and under no dialog. */
    isInSight: isOpen && !isCovered,
    open: () => setState((held) => ({ ...held, isOpen: true, isOverAll: false })),
    /** Lays it over whatever is open, which stays. */
    openOverAll: () => {
      const isOver = topLayer() !== undefined
      // What opened last lies on top, so it opens anew. The page that asks for it may just have closed it.
      setState((held) =>
        held.isOpen && !isCovered
          ? held
          : { isOpen: true, isOverAll: isOver, round: held.round + 1 },
      )
    },
    close: () => setState((held) => ({ ...held, isOpen: false })),
  }
}

/** A window in the corner, used beside the page on a desktop; on a phone it covers the page. */
export function CornerWindow({
  of: { id, isOpen, isOverAll, close },
  label,
  children,
}: {
  of: ReturnType<typeof useCornerWindow>
  label: string
  children: ReactNode
}) {
  // A phone on its side is wide, but a window in its corner would have no room for content.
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
          // Never its first button: the Enter behind a typed answer led to the chat that everybody reads.
          initialFocus={() =>
            (hasKeyboard && popup.current?.querySelector('textarea')) || popup.current
          }
          data-covers-page={isPhone || undefined}
          // A link leads to the page below, which must then show.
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
