import type { WireId } from '@/core/wire'
import { NO_PLACES, type Place, type Places } from './keptPlaces'
import { wasOrderedSince } from './lastOrder'

export const PICKUP = NO_PLACES.last

export const placeAt = (words: string, point: Place['point'] = null): Place => ({
  wanted: true,
  words,
  point,
})

/** Whether a delivery is wanted, but has no address yet. */
export const lacksAddress = ({ wanted, words }: Place): boolean => wanted && !words.trim()

/**
 * The place for the goods of a bag whose buyer named no other. Only places of goods that are
 * still in the bag count, and only if they all are the same.
 */
export function sharedPlace({ last, own }: Places, bag: readonly WireId[]): Place | undefined {
  const said = bag.flatMap((storeId) => own[storeId] ?? []).filter((place) => !lacksAddress(place))
  const [first, ...others] = said.filter(({ wanted }) => wanted)
  if (first) return others.every(({ words }) => words === first.words) ? first : undefined
  // A buyer who picks up one store's goods after all still gets the rest delivered.
  return said.length > 0 && last.wanted ? last : undefined
}

/**
 * A new place also applies to the other stores that share the one before, unless something was
 * ordered to that.
 */
export function withLast({ last: before, own }: Places, last: Place): Places {
  const isMoved = ({ isShared, words }: Place) =>
    isShared && before.wanted && words === before.words
  const moved = Object.entries(own).map(([id, place]) => [
    id,
    isMoved(place) ? { ...place, ...last } : place,
  ])
  return { last, own: Object.fromEntries(moved) }
}

/**
 * The places after a store's order was placed: its own is removed, and the last one is only
 * suggested if the order went there.
 */
export function withoutPlaceOf({ last, own }: Places, storeId: WireId): Places {
  const { [storeId]: place, ...others } = own
  const wentToLast = place?.wanted && place.words === last.words
  return { last: wentToLast ? { ...last, wanted: false } : last, own: others }
}

/** The places without those of orders that were placed since, maybe in another tab. */
export const placesFrom = (kept: Places): Places =>
  Object.entries(kept.own)
    .filter(([id, { since = Infinity }]) => wasOrderedSince(id, since))
    .reduce((left, [id]) => withoutPlaceOf(left, id), kept)
