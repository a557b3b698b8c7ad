/*
 * Listens for the pointer on the scrolling element and returns a function that removes all
 * listeners through one abort signal. A press with the main mouse button outside the sectors
 * starts a drag, which lasts until the pointer is released or leaves.
 */
import { placeAt } from './sectors'

/** Lets the mouse drag the map by the gaps between its sectors. Fingers scroll it anyway. */
export function dragBetweenSectors(viewport: HTMLElement): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let drag: { x: number; y: number } | undefined
  viewport.addEventListener(
    'pointerdown',
    ({ button, pointerType, clientX, clientY }) => {
      const { left, top } = viewport.firstElementChild!.getBoundingClientRect()
      if (button !== 0 || pointerType !== 'mouse') return
      if (placeAt(clientX - left, clientY - top) !== undefined) return
      // The sum stays constant during a drag: scroll 100 and pointer 300 give 400, so moving to
      // 280 scrolls to 120.
      drag = { x: viewport.scrollLeft + clientX, y: viewport.scrollTop + clientY }
    },
    { signal },
  )
  viewport.addEventListener(
    'pointermove',
    ({ clientX, clientY }) => drag && viewport.scrollTo(drag.x - clientX, drag.y - clientY),
    { signal },
  )
  const release = () => (drag = undefined)
  viewport.addEventListener('pointerup', release, { signal })
  viewport.addEventListener('pointerleave', release, { signal })
  return () => listening.abort()
}
