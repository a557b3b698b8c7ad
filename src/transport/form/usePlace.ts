import { useEffect, useState } from 'react'
import { isWebLink } from '../mapLinks'
import type { KnownPlace } from '../places/savedLocations'
import { type LoosePoint, pointInText } from '../points'
import type { LatLng } from '../records'
import { type End, ENDS } from './ends'
import {
  addRecent,
  clearRecent,
  correctPlace,
  isPlace,
  readRecent,
  recentPoint,
  writeLastPlace,
} from './placeMemory'

export interface Place {
  /** Another with each change that the user makes. A late answer names the one it was asked for. */
  choice: number
  text: string
  point: LatLng | null
  isTyped?: boolean
  /** Its point is being looked for: behind its link, or by the device. */
  isPending?: boolean
  /** When the device found itself there. */
  locatedAt?: number
  /** Said by the user, and neither found by the device nor remembered. */
  isChosen?: boolean
  /** Said before the phone dropped the page: where the device is now doesn't take its place. */
  isKept?: boolean
}

export type SaidPlace = Omit<Place, 'choice'>

/** What outlasts a page that the phone drops: also words that no search has found yet. */
export const saidIn = ({ text, point, isTyped, isPending, isChosen }: Place) =>
  isChosen && text.trim() ? { text, point, isTyped, isPending, isChosen, isKept: true } : undefined

let choices = 0
const newPlace = (place?: SaidPlace | null): Place => ({
  text: '',
  point: null,
  ...place,
  choice: ++choices,
})

/** One end of the ride as its field shows it, and what the device remembers of that end. */
export function usePlace(end: End, atFirst: (end: End) => SaidPlace | null) {
  const [place, setPlace] = useState(() => newPlace(atFirst(end)))
  const [recent, setRecent] = useState(() => readRecent(end))

  const { text, point } = place
  useEffect(() => {
    if (point) writeLastPlace(end, text, point)
  }, [end, text, point])

  const replace = (next?: SaidPlace) => {
    const made = newPlace(next)
    setPlace(made)
    return made.choice
  }

  const type = (typed: string) => {
    const found = pointInText(typed)
    replace({
      text: typed,
      point: found,
      isTyped: true,
      isChosen: true,
      isPending: !found && isWebLink(typed),
    })
  }

  return {
    ...place,
    end,
    recent,
    replace,
    type,
    /** A recent text, with its point where the device still knows it; else it is searched for. */
    recall(used: string) {
      const known = recentPoint(end, used)
      if (known) replace({ text: used, point: known, isChosen: true })
      else type(used)
      return known !== null
    },
    choose(label: string, chosen: LatLng) {
      replace({ text: label.trim() || ENDS[end].name, point: chosen, isChosen: true })
    },
    /** A saved place has been corrected or deleted, which may stand here. */
    correct(before: KnownPlace, now?: KnownPlace) {
      setRecent(correctPlace(end, before, now))
      if (!isPlace(before, text, point)) return
      if (now) replace({ text: now.label, point: now.coords, isChosen: true })
      else if (!place.isChosen) replace()
    },
    /** Takes in a late answer, unless the user has changed the place since. */
    complete(choice: number, found: Partial<Place>) {
      setPlace((now) => (now.choice === choice ? { ...now, ...found } : now))
    },
    remember: (used: string, at: LoosePoint) => setRecent(addRecent(end, used, at)),
    forgetRecent() {
      clearRecent(end)
      setRecent([])
    },
  }
}

export type PlaceState = ReturnType<typeof usePlace>
