import { like } from '@/core/kept'
import type { Coordinates } from '@/core/places/coordinates'
import { timedDraft } from '@/core/session/timedDraft'
import type { WireId } from '@/core/wire'

/** Where an order goes. */
export interface Place {
  /** Whether a delivery is wanted, also if there is no address yet. */
  wanted: boolean
  /** An address, a map link or both, as the buyer typed them. */
  words: string
  /** The point on the map that the store's quote found. */
  point: Coordinates | null
  /** When it was chosen. It is forgotten once the store gets an order placed later. */
  since?: number
  /** Taken over from another store's order. It changes together with that one. */
  isShared?: boolean
}

/** The places of all orders in the cart. `useDeliveryPlaces` reads and changes them. */
export interface Places {
  /**
   * The place that was given last, in any store. While it is wanted, it holds for all goods
   * whose buyer named no other. Once something was ordered there, it is only suggested.
   */
  last: Place
  /** The place of each store's order, once the buyer has given one. */
  own: Record<WireId, Place>
}

export const NO_PLACES: Places = { last: { wanted: false, words: '', point: null }, own: {} }

/** As long as a payment is kept. Importing that constant makes every first visit heavier. */
const LASTS_MS = 3 * 3_600_000

const draft = () => timedDraft('places', like(NO_PLACES), LASTS_MS, 'session')

/**
 * Kept for a reload: finding the device opens a map, and a cheap phone drops the page behind
 * it. Without its place the order becomes a pickup.
 */
export const keepPlaces = (places: Places): void =>
  draft().write(places === NO_PLACES ? null : places)

export const readPlaces = (): Places => draft().read() ?? NO_PLACES
