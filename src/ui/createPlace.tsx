import { type ComponentProps, type ReactNode, useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'

/** A place in the frame (`Place`) that screens fill from wherever they are (`Fill`). */
export function createPlace() {
  let element: HTMLElement | null = null
  const listeners = new Set<() => void>()
  const read = () => element
  const watch = (listener: () => void) => {
    listeners.add(listener)
    return () => listeners.delete(listener)
  }
  const hold = (next: HTMLElement | null) => {
    element = next
    for (const listener of listeners) listener()
  }
  const Place = (props: Omit<ComponentProps<'div'>, 'children'>) => <div {...props} ref={hold} />
  const Fill = ({ children }: { children: ReactNode }) => {
    const place = useSyncExternalStore(watch, read)
    return place && createPortal(children, place)
  }
  return { Place, Fill }
}
