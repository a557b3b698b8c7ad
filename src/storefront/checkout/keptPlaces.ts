import type { Coordinates } from '@/core/places/coordinates'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { PAYMENT_KEPT_MS } from '@/store/money/rates'

/** Where an order goes. */
export interface Place {
  /** Whether it is to be brought: also for a buyer who hasn't said yet where to. */
  wanted: boolean
  /** An address, a map link or both, as they were given. */
  words: string
  /** Where a store's quote found it on the map. */
  point: Coordinates | null
}

export const PICKUP: Place = { wanted: false, words: '', point: null }

export const placeAt = (words: string, point: Place['point'] = null): Place => ({
  wanted: true,
  words,
  point,
})

export interface Places {
  /**
   * The one that was given last, in any store. While it is wanted, it goes for all goods in the bag
   * whose buyer named no other; once something was ordered there, it is only offered.
   */
  last: Place
  /** Where each store's order goes; none until its buyer has said. */
  own: Record<WireId, Place>
}

export const NO_PLACES: Places = { last: PICKUP, own: {} }

/** A place holds for its order, and not for what is bought next. */
export function withoutPlaceOf({ last, own }: Places, storeId: WireId): Places {
  const { [storeId]: place, ...others } = own
  const wentToLast = place?.wanted && place.words === last.words
  return { last: wentToLast ? { ...last, wanted: false } : last, own: others }
}

/** The version before this one kept a text, a record, or null for a pickup. */
type Kept = Place | string | { address: string; coords: Coordinates | null } | null

function asPlace(kept: Kept, wanted = true): Place {
  if (kept === null) return PICKUP
  if (typeof kept === 'string') return { wanted, words: kept, point: null }
  return 'wanted' in kept ? kept : { wanted, words: kept.address, point: kept.coords }
}

const draft = () =>
  privateDraft<{ last: Kept; own: Record<WireId, Kept>; keptAt: number }>('delivery', 'session')

/**
 * Finding the device opens a map, and a cheap phone drops the page behind it: the order would be one
 * that its buyer picks up, without a word.
 */
export const keepPlaces = (places: Places): void =>
  draft().write(places === NO_PLACES ? null : { ...places, keptAt: Date.now() })

/** They last as long as the payment of an order that goes there. */
export function readPlaces(): Places {
  const kept = draft().read()
  if (!kept || Date.now() - kept.keptAt > PAYMENT_KEPT_MS) return NO_PLACES
  const own = Object.entries(kept.own).map(([id, place]) => [id, asPlace(place)] as const)
  return { last: asPlace(kept.last, false), own: Object.fromEntries(own) }
}
