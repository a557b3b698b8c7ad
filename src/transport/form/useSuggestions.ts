/*
 * Offers places for the text in one end of the ride form. A typed text that may be a name is
 * searched once typing rests, and the answer is stored with its query, so that each render can
 * tell whether it still fits. While the text wasn't typed, an origin that has a point is offered
 * by itself.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { HERE } from '../locations'
import { saysWhere } from '../mapLinks'
import type { PlaceSuggestion } from '../places/geocoders'
import { FEWEST_LETTERS, searchPlaces } from '../places/searchPlaces'
import { formatPoint } from '../points'
import type { PlaceState } from './usePlace'

const SEARCH_REST_MS = 280

function presentOrigin({ end, text, point }: PlaceState): PlaceSuggestion[] {
  if (end !== 'from' || !point) return []
  const kind = 'current_location'
  return [
    {
      id: `current-origin:${formatPoint(point, 6, ',')}`,
      label: text || HERE,
      shortLabel: HERE,
      wholeName: text || HERE,
      coords: point,
      address: '',
      placeType: [kind],
      featureType: kind,
      categoryKey: kind,
      context: [],
      isCurrentLocation: true,
    },
  ]
}

/** The places that a typed text may mean, with those near the ride's other end first. */
export function useSuggestions(place: PlaceState, other: PlaceState) {
  const text = place.text.trim()
  const isName = place.isTyped && !place.point && !saysWhere(text)
  const query = isName && text.length >= FEWEST_LETTERS ? text : ''
  const [answer, setAnswer] = useState({ query: '', found: [] as PlaceSuggestion[] })

  // Reads the other end when the timer fires, so a change there doesn't start a search again.
  const search = useEffectEvent(() =>
    searchPlaces(query, {
      proximity: other.point,
      limit: 6,
      localContextText: place.end === 'to' ? `${text} ${other.text}` : text,
    }),
  )
  useEffect(() => {
    if (!query) return
    let isLatest = true
    const timer = setTimeout(
      () => void search().then((found) => isLatest && setAnswer({ query, found })),
      SEARCH_REST_MS,
    )
    // Clearing the timer stops a search that hasn't begun; the flag drops the answer of one that
    // has.
    return () => {
      isLatest = false
      clearTimeout(timer)
    }
  }, [query])

  // An answer to an earlier query counts as none, and its places vanish at the next letter.
  const found = answer.query === query ? answer.found : []
  const isSearching = query !== '' && answer.query !== query
  return {
    suggestions: query ? found : place.isTyped ? [] : presentOrigin(place),
    isSearching,
    foundNothing: query !== '' && !isSearching && found.length === 0,
  }
}
