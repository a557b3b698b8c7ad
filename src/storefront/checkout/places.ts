import type { WireId } from '@/core/wire'
import { NO_PLACES, type Place, type Places } from './keptPlaces'
import { wasOrderedSince } from './lastOrder'

export const PICKUP = NO_PLACES.last

export const placeAt = (words: string, point: Place['point'] = null): Place => ({
  wanted: true,
  words,
  point,
})

/** It is to be brought, and nobody has said yet where to. */
export const lacksAddress = ({ wanted, words }: Place): boolean => wanted && !words.trim()

/**
 * The place that goes for all goods of a bag whose buyer named no other. One that was given for goods
 * which are no longer in it, as they were ordered or taken out, isn't meant for these; and where flowers
 * go to one door and medicine to another, nobody guesses whose the bread is.
 */
export function sharedPlace({ last, own }: Places, bag: readonly WireId[]): Place | undefined {
  const said = bag.flatMap((storeId) => own[storeId] ?? []).filter((place) => !lacksAddress(place))
  const [first, ...others] = said.filter(({ wanted }) => wanted)
  if (first) return others.every(({ words }) => words === first.words) ? first : undefined
  // Who picks up the flowers after all still has the rest brought.
  return said.length > 0 && last.wanted ? last : undefined
}

/** Who gives another place moves all that share the one before, unless something was ordered there. */
export function withLast({ last: before, own }: Places, last: Place): Places {
  const isMoved = ({ isShared, words }: Place) =>
    isShared && before.wanted && words === before.words
  const moved = Object.entries(own).map(([id, place]) => [
    id,
    isMoved(place) ? { ...place, ...last } : place,
  ])
  return { last, own: Object.fromEntries(moved) }
}

/** A place holds for its order, and not for what is bought next. */
export function withoutPlaceOf({ last, own }: Places, storeId: WireId): Places {
  const { [storeId]: place, ...others } = own
  const wentToLast = place?.wanted && place.words === last.words
  return { last: wentToLast ? { ...last, wanted: false } : last, own: others }
}

/** The places that hold by now: each tab keeps its own, while an order may be placed in another. */
export const placesFrom = (kept: Places): Places =>
  Object.entries(kept.own)
    .filter(([id, { since = Infinity }]) => wasOrderedSince(id, since))
    .reduce((left, [id]) => withoutPlaceOf(left, id), kept)
