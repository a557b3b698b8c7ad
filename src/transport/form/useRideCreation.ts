import { use } from 'react'
import { present, wireRecord } from '@/core/kept'
import { HttpFailure } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { OverThePage } from '@/core/screens/overThePage'
import { useAuth } from '@/core/session/session'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { forgetKeptWork } from '@/core/writes/useKeptWork'
import { useLateFailure } from '@/core/writes/useLateFailure'
import { transportOperations } from '../operations'
import { transportQueries } from '../queries'
import { REQUESTS } from '../readRequests'
import type { TransportCreateRequest, TransportQuote } from '../records'
import { figuresOf, requestQuote } from './quotes'

/** The names of what the form keeps: its entries and its places. */
export const KEPT_RIDE = 'ride'
export const KEPT_PLACES = 'ride-places'

/** How many Fires are missing, by a refusal; null for any other failure. */
export const missingFiresOf = (error: unknown): number | null =>
  error instanceof HttpFailure && error.status === 402 && error.body?.code === 'INSUFFICIENT_FIRES'
    ? toNumber(error.body.missingFires)
    : null

/** Thrown in place of ordering a ride whose price is no longer the one on the screen. */
export class PriceChanged extends Error {
  constructor(readonly quote: TransportQuote) {
    super('The fare has changed')
  }
}

/** Asks for the price again: the back end prices a ride when it is ordered, and rates change. */
async function checkPrice(ride: TransportCreateRequest): Promise<void> {
  const { kind, from_location, to_location, vehicle_type, max_alternatives, store_id } = ride
  const trip = { kind, from_location, to_location, vehicle_type, max_alternatives, store_id }
  const now = await requestQuote({ ...trip, notes: ride.notes ?? '' })
  const fareOf = (quote: TransportQuote) => figuresOf(quote, ride.route_index).fare
  if (fareOf(now) !== fareOf(ride.quote_snapshot)) throw new PriceChanged(now)
}

/** Orders a ride, and only once: after a lost answer, the list of rides tells whether it exists. */
export function useRideCreation(then: {
  onSuccess: (ride: TransportCreateRequest, id: string | undefined) => void
  onFailure: (error: unknown) => void
}) {
  const userId = useAuth().user?.id
  const sayLate = useLateFailure('ride', use(OverThePage).orderRide)
  const ownRides = byNewRow({
    read: () => readNow(transportQueries.rides(userId)),
    // A cancelled ride doesn't count as the one that was ordered: no driver comes for it.
    fits: ({ requester_user_id, status }) => requester_user_id === userId && status !== 'cancelled',
  })

  return useCheckedWrite({
    name: 'ride',
    input: wireRecord<TransportCreateRequest>({ to_location: present }),
    send: transportOperations.create,
    before: async (ride) => (await Promise.all([ownRides.before(ride), checkPrice(ride)]))[0],
    find: ownRides.find,
    known: ownRides.known,
    refreshes: [REQUESTS],
    movesMoney: true,
    // On a slow line the form is empty before the ride shows: without a word, people fill it in again.
    success: 'Solicitud creada',
    failure: null,
    onSuccess: (made, ride) => {
      // The form may be gone already, as the ride takes its place, so its entries are deleted here.
      forgetKeptWork(KEPT_RIDE)
      forgetKeptWork(KEPT_PLACES)
      then.onSuccess(ride, made?.id)
    },
    onFailure: (error, _, isOpen) => {
      sayLate(isOpen, 'se pidió tu viaje')
      then.onFailure(error)
    },
  })
}
