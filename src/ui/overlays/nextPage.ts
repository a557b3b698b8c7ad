import { createListeners } from '@/ui/listeners'
import { hidingLayers } from './layers'

let leaveTour: (() => void) | undefined

/** Sets the function that ends a tour when another page is called for. */
export function endTourWhenCalled(leave: () => void): () => void {
  leaveTour = leave
  return () => (leaveTour = undefined)
}

const uncovering = createListeners()

/**
 * Called before all layers close to show the page, so that no dialog waiting below them opens then.
 */
export const watchUncovering = uncovering.watch

let onNextPage: ((uncover: () => void) => void) | undefined

/**
 * Watches for the next page, which is opened from outside the open layers. If they hide it,
 * `onHidden` gets the function that closes them.
 */
export function watchNextPage(onHidden: (uncover: () => void) => void): void {
  // A tour lies over every layer.
  leaveTour?.()
  onNextPage = onHidden
}

/** To be called for each page that shows, before it opens anything itself. */
export function notePage(): void {
  const hiding = hidingLayers()
  if (hiding.length > 0) {
    onNextPage?.(() => {
      uncovering.tell()
      hiding.toReversed().forEach((layer) => layer.close())
    })
  }
  onNextPage = undefined
}
