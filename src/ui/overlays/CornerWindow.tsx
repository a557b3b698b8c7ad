import { Dialog as Base } from '@base-ui/react/dialog'
import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { useCloseRequests } from './closeRequests'
import { keepSecondTap } from './secondTap'

/** Above the dock, whose buttons are used beside it. */
const IN_CORNER = cx(
  'right-4 bottom-(--below) w-100 rounded-[24px] border [--below:calc(var(--bar-bottom)+var(--dock)+0.5rem)]',
  'h-[min(31.25rem,calc(100dvh-var(--bar-top)-var(--below)-1rem))]',
)

/** A window in the corner, used beside the page on a desktop; on a phone it covers the page. */
export function CornerWindow({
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
  // A phone on its side is wide, but a window in its corner would have no room for content.
  const isPhone = useMediaQuery('(width < 48rem), (height < 30rem)', { noSsr: true })
  const isForMe = useCloseRequests(isOpen, onClose, !isPhone)
  return (
    <Base.Root
      open={isOpen}
      onOpenChange={(open, { event }) => !open && isForMe(event) && onClose()}
      modal={isPhone}
      disablePointerDismissal
    >
      <Base.Portal>
        <Base.Popup
          aria-label={label}
          data-covers-page={isPhone || undefined}
          onClickCapture={keepSecondTap}
          // A link leads to the page below, which must then show.
          onClick={({ target }) => {
            if (isPhone && (target as Element).closest('a')) onClose()
          }}
          className={cx(
            'fixed z-20 flex flex-col overflow-hidden border-line bg-panel shadow-2xl outline-none print:hidden',
            'transition-[translate,opacity] duration-200 ease-out data-ending-style:translate-y-8 data-ending-style:opacity-0 data-starting-style:translate-y-8 data-starting-style:opacity-0',
            isPhone
              ? 'inset-x-0 bottom-0 h-dvh pb-[env(safe-area-inset-bottom)] [body:has([data-offline])_&]:pt-6'
              : IN_CORNER,
          )}
        >
          {children}
        </Base.Popup>
      </Base.Portal>
    </Base.Root>
  )
}
