import { type Ref, type RefObject, useImperativeHandle, useLayoutEffect, useRef } from 'react'

/**
 * Gives an element, or a field in it, the focus back after it was disabled, unless the focus has
 * moved elsewhere meanwhile.
 */
export function useFocusBack<Closable extends HTMLElement>(
  isClosed: boolean | undefined,
  /** The caller's own `ref` to the element. */
  ref?: Ref<Closable>,
): RefObject<Closable | null> {
  const closable = useRef<Closable>(null)
  useImperativeHandle(ref, () => closable.current!, [])
  const left = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    const focused = document.activeElement as HTMLElement | null
    if (isClosed) left.current = closable.current?.contains(focused) ? focused : null
    // A lost focus is on the page, or on the dialog around.
    else if (focused?.contains(left.current)) left.current?.focus({ preventScroll: true })
  }, [isClosed])
  return closable
}
