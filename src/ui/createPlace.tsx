import { type ComponentProps, type ReactNode, useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'
import { createListeners } from '@/ui/listeners'

const inDocumentOrder = (one: HTMLElement, other: HTMLElement) =>
  one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1

/**
 * A place in the frame (`Place`) that any component on a screen can fill (`Fill`). If a screen has
 * a `Place` of its own, the first one in the document is filled.
 */
export function createPlace() {
  let elements: HTMLElement[] = []
  const { watch, tell } = createListeners()
  const read = () => elements[0]
  const hold = (element: HTMLElement | null) => {
    if (!element) return
    elements = [...elements, element].toSorted(inDocumentOrder)
    tell()
    return () => {
      elements = elements.filter((one) => one !== element)
      tell()
    }
  }
  const Place = (props: Omit<ComponentProps<'div'>, 'children'>) => <div {...props} ref={hold} />
  const Fill = ({ children }: { children: ReactNode }) => {
    const place = useSyncExternalStore(watch, read)
    return place && createPortal(children, place)
  }
  return { Place, Fill }
}
