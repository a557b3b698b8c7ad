import { useState } from 'react'
import { asText, or, present, record } from '@/core/kept'
import { getBackendErrorMessage } from '@/core/net/failures'
import { useDialogPile } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { buildTransportLocation } from '../locations'
import { isWebLink } from '../mapLinks'
import type { End } from './ends'
import { originAtFirst, useLateReturns, useOwnPosition, useTypedLookup } from './placeLookups'
import { readLastPlace } from './placeMemory'
import { shortestRouteIndex } from './quotes'
import { departureOf, type RideSchedule } from './schedule'
import { saidIn, type SaidPlace, usePlace } from './usePlace'
import {
  KEPT_PLACES,
  KEPT_RIDE,
  missingFiresOf,
  PriceChanged,
  useRideCreation,
} from './useRideCreation'
import { useRideQuote } from './useRideQuote'

export interface RideFormOptions {
  /** Each new value except 0 takes the device's position as the origin, in place of what was set. */
  autoLocateOnOpenToken?: number
  storeId?: WireId | null
  /** Gets the new ride's id, if the back end tells it. */
  onCreated?: (id: string | undefined) => void
}

const BLANK: RideSchedule & { notes: string } = { when: 'now', date: '', time: '', notes: '' }
const WAIT = 'Espera un momento mientras se resuelve la ubicación...'
const NEW_PRICE = 'El precio cambió y no se cobró nada. Revísalo y crea la solicitud de nuevo.'

const saidPlace = or(record<SaidPlace>({ text: asText, point: or(present, null) }), undefined)
export const saidPlaces = record<Partial<Record<End, SaidPlace>>>({
  from: saidPlace,
  to: saidPlace,
})

/** The way from two places to a price, and from that price to a ride. */
export function useRideForm({
  autoLocateOnOpenToken = 0,
  storeId = null,
  onCreated,
}: RideFormOptions) {
  const dialogs = useDialogPile<{ saved: End; map: End; fires: number }>()
  // The entered places outlast a reload, or the ride begins at the phone and ends at the last place.
  const said = useWorkFromBefore(KEPT_PLACES, saidPlaces, AN_HOUR_MS)
  const from = usePlace('from', () => said?.from ?? originAtFirst(autoLocateOnOpenToken))
  const to = usePlace('to', () => said?.to ?? readLastPlace('to'))
  const [saidFrom, saidTo] = [from, to].map(saidIn)
  useKeptWork(KEPT_PLACES, saidFrom || saidTo ? { from: saidFrom, to: saidTo } : null)
  const form = useKeptForm({
    // The hour is kept, too: without it, a ride for tomorrow becomes one for now after a reload.
    keptAs: KEPT_RIDE,
    lastsMs: AN_HOUR_MS,
    initial: BLANK,
    dropsWork: true,
    send: (): unknown => create(),
  })
  const { notes, ...schedule } = form.values

  const trip = {
    kind: 'ride' as const,
    from_location: buildTransportLocation(from.text, from.point),
    to_location: buildTransportLocation(to.text, to.point),
    vehicle_type: 'moto',
    max_alternatives: 3,
    store_id: storeId,
  }
  const pricing = useRideQuote(from, to, { ...trip, notes })
  const { quote, places } = pricing
  // After a ride for later was ordered, the form stays, and begins at the device again.
  const [ridesForLater, setRidesForLater] = useState(0)
  const lateReturns = useLateReturns(schedule.when === 'now', from.locatedAt)
  const beginnings = autoLocateOnOpenToken + ridesForLater + lateReturns
  const position = useOwnPosition(from, beginnings, quote !== null)
  useTypedLookup(from, quote !== null)
  useTypedLookup(to, quote !== null)

  // An error is shown only for the places and the hour that it was about.
  const trial = [places, ...Object.values(schedule)].join()
  const [objection, setObjection] = useState<{ trial: string; text: string } | null>(null)
  const say = (text: string) => setObjection({ trial, text })
  const isPending = Boolean(from.isPending || to.isPending)
  const stands = objection?.trial === trial && (objection.text !== WAIT || isPending)

  const creation = useRideCreation({
    onSuccess: ({ from_location, to_location, scheduled_at }, id) => {
      from.remember(from_location.label ?? '', from_location.coords)
      to.remember(to_location.label ?? '', to_location.coords)
      from.replace()
      to.replace()
      form.reset()
      if (scheduled_at) setRidesForLater(ridesForLater + 1)
      onCreated?.(id)
    },
    onFailure: (error) => {
      if (error instanceof PriceChanged) {
        pricing.show(error.quote)
        return say(NEW_PRICE)
      }
      const missing = missingFiresOf(error)
      if (missing === null) say(getBackendErrorMessage(error, 'No se pudo crear la solicitud'))
      else dialogs.open('fires', missing)
    },
  })

  function askForQuote() {
    setObjection(null)
    if (isPending) return say(WAIT)
    if (!from.text.trim() || !to.text.trim()) return say('Indica el origen y el destino.')
    // A link that led nowhere is tried again. Its price then comes by itself.
    const links = [from, to].filter(({ text, point }) => !point && isWebLink(text))
    for (const place of links) place.type(place.text)
    if (links.length === 0) pricing.ask()
  }

  async function create(): Promise<false> {
    setObjection(null)
    const departure = departureOf(form.values)
    if (!quote) say('Primero cotiza para poder crear la solicitud.')
    else if (departure.error) say(departure.error)
    else {
      await creation.run({
        ...trip,
        source: 'manual',
        notes: notes || null,
        route_index: shortestRouteIndex(quote.routes),
        scheduled_at: departure.at,
        quote_snapshot: quote,
      })
    }
    // No entries are kept as saved: a success has emptied the form.
    return false
  }

  // While a ride's outcome isn't known, no error is shown for it.
  const error = stands && !creation.open ? objection.text : pricing.error
  return { from, to, form, position, pricing, creation, dialogs, error, askForQuote }
}

export type RideForm = ReturnType<typeof useRideForm>
