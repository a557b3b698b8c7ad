import { type ComponentProps, type ReactNode, useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'
import { createListeners } from '@/ui/listeners'

/** A place in the frame (`Place`) that screens fill from wherever they are (`Fill`). */
export function createPlace() {
  let element: HTMLElement | null = null
  const { watch, tell } = createListeners()
  const read = () => element
  const hold = (next: HTMLElement | null) => {
    element = next
    tell()
  }
  const Place = (props: Omit<ComponentProps<'div'>, 'children'>) => <div {...props} ref={hold} />
  const Fill = ({ children }: { children: ReactNode }) => {
    const place = useSyncExternalStore(watch, read)
    return place && createPortal(children, place)
  }
  return { Place, Fill }
}
