import { type ReactNode, useLayoutEffect } from 'react'
import { createPortal } from 'react-dom'
import { cx } from '@/ui/cx'

/** A game over the whole window, dark in both themes. What lies behind can't be reached meanwhile. */
export function WholeScreen({ className, children }: { className?: string; children: ReactNode }) {
  useLayoutEffect(() => {
    const page = document.documentElement
    const behind = document.querySelector<HTMLElement>('#root')
    // The screen that opened this one may have darkened the page already.
    const wasNight = page.hasAttribute('data-night')
    page.toggleAttribute('data-night', true)
    page.style.overflow = 'hidden'
    if (behind) behind.inert = true
    return () => {
      page.toggleAttribute('data-night', wasNight)
      page.style.overflow = ''
      if (behind) behind.inert = false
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
