import { useEffect, useRef } from 'react'

const ACTIONS = ['pointerdown', 'wheel', 'keydown'] as const

/**
 * Scrolls an element to the top of the screen, and again whenever content that loads late above
 * pushes it away. Any action of the user ends that.
 */
export function useHeldInView(isWanted: boolean) {
  const ref = useRef<HTMLElement>(null)
  useEffect(() => {
    if (!isWanted) return
    const stopped = new AbortController()
    const observer = new ResizeObserver(() => ref.current?.scrollIntoView())
    // The boxes around the element are observed, too: they grow with any content above it.
    for (let box = ref.current; box; box = box.parentElement) observer.observe(box)
    stopped.signal.addEventListener('abort', () => observer.disconnect())
    for (const action of ACTIONS) {
      window.addEventListener(action, () => stopped.abort(), { signal: stopped.signal })
    }
    return () => stopped.abort()
  }, [isWanted])
  return ref
}
