import { like } from '@/core/kept'
import type { Coordinates } from '@/core/places/coordinates'
import { lastingDraft } from '@/core/session/lastingDraft'
import type { WireId } from '@/core/wire'

/** Where an order goes. */
export interface Place {
  /** Whether it is to be brought: also for a buyer who hasn't said yet where to. */
  wanted: boolean
  /** An address, a map link or both, as they were given. */
  words: string
  /** Where a store's quote found it on the map. */
  point: Coordinates | null
  /** When a store's order was said to go there: one that was placed later has used it up. */
  since?: number
  /** It was named for another store's order, and moves with that. */
  isShared?: boolean
}

/** `useDeliveryPlaces` reads and changes them, and comes with the first cart that opens. */
export interface Places {
  /**
   * The one that was given last, in any store. While it is wanted, it goes for all goods in the bag
   * whose buyer named no other; once something was ordered there, it is only offered.
   */
  last: Place
  /** Where each store's order goes; none until its buyer has said. */
  own: Record<WireId, Place>
}

export const NO_PLACES: Places = { last: { wanted: false, words: '', point: null }, own: {} }

/** As long as the payment of an order that goes there; its own file would burden every first visit. */
const LASTS_MS = 3 * 3_600_000

const draft = () => lastingDraft('places', like(NO_PLACES), LASTS_MS, 'session')

/**
 * Finding the device opens a map, and a cheap phone drops the page behind it: the order would be one
 * that its buyer picks up, without a word.
 */
export const keepPlaces = (places: Places): void =>
  draft().write(places === NO_PLACES ? null : places)

export const readPlaces = (): Places => draft().read() ?? NO_PLACES
