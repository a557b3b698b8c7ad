import { useEffect, useEffectEvent, useState } from 'react'
import { hasGeolocation, readPosition } from '@/core/places/devicePosition'
import { HERE } from '../locations'
import { isWebLink, placeNameFromMapLink, resolveMapLink } from '../mapLinks'
import { reverseGeocode } from '../places/geocoders'
import { pointInText } from '../points'
import type { LatLng } from '../records'
import { ENDS } from './ends'
import { readLastPlace } from './placeMemory'
import type { PlaceState } from './usePlace'

const LINK_REST_MS = 550

/** The place behind a link, if there is one. */
export async function placeBehind(text: string) {
  const resolved = await resolveMapLink(text)
  const point = resolved && (resolved.coords ?? pointInText(resolved.link))
  return point && { point, name: resolved.place_name || placeNameFromMapLink(resolved.link) }
}

/** Once typing has paused, a link gets its point, and a point its name. */
export function useTypedLookup(place: PlaceState, holdsQuote: boolean): void {
  const { end, choice, isTyped } = place
  // Places that were priced keep their text.
  const rename = useEffectEvent((asked: number, text: string | null) => {
    if (text && !holdsQuote) place.complete(asked, { text })
  })

  const lookUp = useEffectEvent(async () => {
    const { text, point } = place
    if (point) return rename(choice, (await reverseGeocode(point)) ?? placeNameFromMapLink(text))
    if (!isWebLink(text)) return
    const found = await placeBehind(text)
    const name = found && ((await reverseGeocode(found.point)) ?? found.name ?? ENDS[end].name)
    place.complete(choice, { point: found?.point ?? null, text: name ?? text, isPending: false })
  })

  useEffect(() => {
    if (!isTyped) return
    const timer = setTimeout(() => void lookUp(), LINK_REST_MS)
    return () => clearTimeout(timer)
  }, [choice, isTyped])
}

const NO_POSITION = {
  unsupported: 'Tu dispositivo no soporta geolocalización.',
  otherwise:
    'No se pudo detectar tu ubicación actual. Puedes escribir el origen o seleccionarlo en el mapa.',
}

/** Longer than the device may take: the time until its user allows access doesn't count there. */
const PATIENCE_MS = 15_000

/** The last ride's origin is shown, but not priced yet: most rides begin where the device is now. */
export const originAtFirst = (token: number) => ({
  text: '',
  point: null,
  ...(!token && readLastPlace('from')),
  isPending: hasGeolocation(),
})

/** After this time its user may stand elsewhere. */
const POSITION_HOLDS_MS = 5 * 60_000

/** How often the user has returned to a ride for now whose origin is an old position of the device. */
export function useLateReturns(isForNow: boolean, locatedAt: number | undefined): number {
  const [returns, setReturns] = useState(0)
  const look = useEffectEvent(() => {
    if (document.hidden || !isForNow || locatedAt === undefined) return
    if (Date.now() - locatedAt > POSITION_HOLDS_MS) setReturns((count) => count + 1)
  })
  useEffect(() => {
    const onShown = () => look()
    onShown()
    document.addEventListener('visibilitychange', onShown)
    return () => document.removeEventListener('visibilitychange', onShown)
  }, [isForNow])
  return returns
}

/**
 * Takes the device's position as the origin. With a token it replaces what the field holds;
 * without one, places that have a price stay. What the user enters meanwhile always stays.
 */
export function useOwnPosition(origin: PlaceState, token: number, holdsQuote: boolean) {
  const [attempt, setAttempt] = useState<{ choice: number; failure?: string } | null>(null)
  const [about, setAbout] = useState<LatLng>()

  const take = useEffectEvent((choice: number, point: LatLng, text: string) => {
    if (!token && holdsQuote) return
    origin.complete(choice, { point, text, isPending: false, locatedAt: Date.now() })
  })

  const lookAround = async () => {
    const found = await readPosition({ maximumAge: 30_000, timeout: 12_000 }, NO_POSITION)
    setAbout(found.point ?? found.about)
    return found
  }
  const locate = useEffectEvent(async () => {
    if (!token && !hasGeolocation()) return
    if (origin.isKept) return void lookAround()
    // Until the next return an old position is better than none, as indoors.
    const { text, point: earlier, locatedAt } = origin
    const standIn = locatedAt ? { text, point: earlier, locatedAt } : { text: '' }
    const choice = token
      ? origin.replace({ text: 'Ubicándote...', point: null, isPending: true })
      : origin.choice
    const end = (failure?: string) =>
      setAttempt((now) => (now?.choice !== choice ? now : failure ? { choice, failure } : null))
    const goOnWithout = (failure: string) => {
      end(failure)
      origin.complete(choice, { isPending: false, ...(token && standIn) })
    }
    setAttempt({ choice })
    const patience = setTimeout(goOnWithout, PATIENCE_MS, NO_POSITION.otherwise)
    const { point, failure } = await lookAround()
    clearTimeout(patience)
    if (!point) return goOnWithout(failure)
    end()
    take(choice, point, HERE)
    const name = await reverseGeocode(point)
    if (name) take(choice, point, name)
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the device is outside React's state
  useEffect(() => void locate(), [token])

  const isAnswered = origin.choice !== attempt?.choice && origin.point !== null
  return {
    /** Roughly where the device is; some only know the town. */
    about,
    isLocating: attempt !== null && !attempt.failure,
    notice: isAnswered ? undefined : attempt?.failure,
  }
}
