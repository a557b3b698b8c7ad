import type { WireId } from '@/core/wire'
import { NO_PLACES, type Place, type Places } from './keptPlaces'

export const PICKUP = NO_PLACES.last

export const placeAt = (words: string, point: Place['point'] = null): Place => ({
  wanted: true,
  words,
  point,
})

/** A place holds for its order, and not for what is bought next. */
export function withoutPlaceOf({ last, own }: Places, storeId: WireId): Places {
  const { [storeId]: place, ...others } = own
  const wentToLast = place?.wanted && place.words === last.words
  return { last: wentToLast ? { ...last, wanted: false } : last, own: others }
}

/** A page of the version before this one kept a text, a record, or null for a pickup. */
type Former = string | { address: string; coords: Place['point'] } | null

function renewed(kept: Place | Former, wanted: boolean): Place {
  if (kept === null) return PICKUP
  if (typeof kept === 'string') return { wanted, words: kept, point: null }
  return 'wanted' in kept ? kept : { wanted, words: kept.address, point: kept.coords }
}

export function placesFrom({ last, own }: Record<keyof Places, unknown>): Places {
  const places = Object.entries(own as Record<string, Place | Former>)
  return {
    last: renewed(last as Place | Former, false),
    own: Object.fromEntries(places.map(([id, place]) => [id, renewed(place, true)])),
  }
}
