import { type ReactNode, useLayoutEffect } from 'react'
import { createPortal } from 'react-dom'
import { cx } from '@/ui/cx'
import { useOwnLayer } from '@/ui/overlays/layers'

/** A game that fills the window, dark in both themes. The page behind can't be reached. */
export function WholeScreen({
  onClose,
  className,
  children,
}: {
  /** Called by Escape and by the phone's Back, too. */
  onClose?: () => void
  className?: string
  children: ReactNode
}) {
  useOwnLayer(Boolean(onClose), () => onClose?.())
  useLayoutEffect(() => {
    const page = document.documentElement
    const behind = document.querySelector<HTMLElement>('#root')
    const opener = document.activeElement
    // The screen that opened this one may have darkened the page already.
    const wasNight = page.hasAttribute('data-night')
    page.toggleAttribute('data-night', true)
    page.style.overflow = 'hidden'
    // Not `inert`: that also disables the notices over the game. `visibility` also spares the
    // browser from checking the covered page at each change in the game.
    const setReachable = (isOn: boolean) => {
      if (behind) behind.style.visibility = isOn ? '' : 'hidden'
    }
    setReachable(false)
    return () => {
      page.toggleAttribute('data-night', wasNight)
      page.style.overflow = ''
      setReachable(true)
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
    }
  }, [])
  return createPortal(
    <main
      data-covers-page
      className={cx('fixed inset-0 z-30 overflow-hidden bg-base text-ink', className)}
    >
      {children}
    </main>,
    document.body,
  )
}
