/*
 * Shows its children in a dialog whose open state belongs to the parent: closing only calls
 * `onClose`, and the window stays until `isOpen` turns false. The screen's width decides whether
 * it is modal, and pressing outside doesn't dismiss it.
 */
import { Dialog as Base } from '@base-ui/react/dialog'
import type { ReactNode } from 'react'
import { useCloseRequests } from './closeRequests'
import { cx } from './cx'
import { useMediaQuery } from './useMediaQuery'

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
  // Has to agree with the `md:` classes below, which by Tailwind's default start at 48rem.
  // Otherwise the window could cover the page without being modal, or block the page from its
  // corner.
  const isPhone = useMediaQuery('(width < 48rem)', { noSsr: true })
  const isForMe = useCloseRequests(isOpen, onClose)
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
          // A link leads to the page below, which must then show.
          onClick={({ target }) => {
            // `closest` also finds the link when the press lands on an icon or text element inside
            // it.
            if (isPhone && (target as Element).closest('a')) onClose()
          }}
          className={cx(
            'fixed inset-x-0 bottom-0 z-20 flex h-dvh flex-col overflow-hidden border-line bg-panel pb-[env(safe-area-inset-bottom)] shadow-2xl outline-none',
            'transition-[translate,opacity] duration-200 ease-out data-ending-style:translate-y-8 data-ending-style:opacity-0 data-starting-style:translate-y-8 data-starting-style:opacity-0',
            'md:right-4 md:bottom-[calc(var(--dock)+0.5rem)] md:left-auto md:h-[min(31.25rem,calc(100dvh-var(--bar-top)-var(--dock)-1.5rem))] md:w-100 md:rounded-[24px] md:border print:hidden',
          )}
        >
          {children}
        </Base.Popup>
      </Base.Portal>
    </Base.Root>
  )
}
