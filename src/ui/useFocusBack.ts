import { type Ref, type RefObject, useImperativeHandle, useLayoutEffect, useRef } from 'react'

/**
 * What is closed while it works loses the focus, and a keyboard would go on from somewhere else. For an
 * element that is closed itself, or has fields that are: once it is open again, the focus comes back,
 * unless it has gone elsewhere.
 */
export function useFocusBack<Closable extends HTMLElement>(
  isClosed: boolean | undefined,
  /** Of whoever else needs the element. */
  ref?: Ref<Closable>,
): RefObject<Closable | null> {
  const closable = useRef<Closable>(null)
  useImperativeHandle(ref, () => closable.current!, [])
  const left = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    const focused = document.activeElement as HTMLElement | null
    if (isClosed) left.current = closable.current?.contains(focused) ? focused : null
    // It falls to the page, or to the dialog around it.
    else if (focused?.contains(left.current)) left.current?.focus({ preventScroll: true })
  }, [isClosed])
  return closable
}
