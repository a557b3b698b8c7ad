/*
 * Wraps content in a box that starts lowered and transparent, and settles once an
 * IntersectionObserver reports it in view. That happens once per mount: scrolling away doesn't
 * hide it again.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { cx } from '@/ui/cx'

/** Its content rises into place when it first comes into view. `delay` is in seconds. */
export function RevealOnScroll({
  delay = 0,
  className,
  children,
}: {
  delay?: number
  className?: string
  children: ReactNode
}) {
  const box = useRef<HTMLDivElement>(null)
  const [wasSeen, setWasSeen] = useState(false)
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => {
        // The observer also reports right after observe(), even for a box that is out of view, so
        // that first call must not count as seen.
        if (!entries.some(({ isIntersecting }) => isIntersecting)) return
        setWasSeen(true)
        observer.disconnect()
      },
      { threshold: 0.1 },
    )
    // Effects run after the div is in the page, so the ref is set here.
    observer.observe(box.current!)
    return () => observer.disconnect()
  }, [])
  return (
    <div
      ref={box}
      style={{ transitionDelay: `${delay}s` }}
      className={cx(
        'transition-[opacity,translate] duration-600 ease-out',
        !wasSeen && 'motion-safe:not-print:translate-y-10 motion-safe:not-print:opacity-0',
        className,
      )}
    >
      {children}
    </div>
  )
}
