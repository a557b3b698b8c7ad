import { useEffect, useRef } from 'react'

const ACTIONS = ['pointerdown', 'wheel', 'keydown'] as const

/**
 * Brings an element to the top of the screen, and again whenever what loads late above it has
 * pushed it away, until the person acts.
 */
export function useHeldInView(isWanted: boolean) {
  const ref = useRef<HTMLElement>(null)
  useEffect(() => {
    if (!isWanted) return
    const stopped = new AbortController()
    const observer = new ResizeObserver(() => ref.current?.scrollIntoView())
    // Whatever grows above it grows one of the boxes that it lies in.
    for (let box = ref.current; box; box = box.parentElement) observer.observe(box)
    stopped.signal.addEventListener('abort', () => observer.disconnect())
    for (const action of ACTIONS) {
      window.addEventListener(action, () => stopped.abort(), { signal: stopped.signal })
    }
    return () => stopped.abort()
  }, [isWanted])
  return ref
}
