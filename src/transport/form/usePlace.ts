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
  /** A new number for each change by the user. A late answer names the one that it was asked for. */
  choice: number
  text: string
  point: LatLng | null
  isTyped?: boolean
  /** Whether its point is still being looked up, by its link or by the device. */
  isPending?: boolean
  /** When the device was found there. */
  locatedAt?: number
  /** Whether the user has entered it, as opposed to a found position or a remembered place. */
  isChosen?: boolean
  /** Whether it was entered before a reload: then the device's position doesn't replace it. */
  isKept?: boolean
}

export type SaidPlace = Omit<Place, 'choice'>

/** What a reload keeps of a place: what the user has entered, even if no search has found it yet. */
export const saidIn = ({ text, point, isTyped, isPending, isChosen }: Place) =>
  isChosen && text.trim() ? { text, point, isTyped, isPending, isChosen, isKept: true } : undefined

let choices = 0
const newPlace = (place?: SaidPlace | null): Place => ({
  text: '',
  point: null,
  ...place,
  choice: ++choices,
})

/** One end of the ride as its field shows it, and the recent places for that end. */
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
    /**
     * Sets a recent text, with its point if the device still knows it. Otherwise it is searched
     * for. Returns whether it was known.
     */
    recall(used: string) {
      const known = recentPoint(end, used)
      if (known) replace({ text: used, point: known, isChosen: true })
      else type(used)
      return known !== null
    },
    choose(label: string, chosen: LatLng) {
      replace({ text: label.trim() || ENDS[end].name, point: chosen, isChosen: true })
    },
    /** Called when a saved place was corrected or deleted: it may be the one that stands here. */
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
