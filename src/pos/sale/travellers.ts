import { sameId, type WireId } from '@/core/wire'
import type { Passenger, TravelBooking } from '@/store/orders/cartRecords'
import type { Invoice } from '@/store/orders/orderRecords'
import { bookingOf, tripOf } from '@/store/products/trips'
import type { PosCartLine } from '../tillRecords'
import { type Cart, withQuantity } from './cart'
import type { Sale } from './sale'

/** Who has a seat on a trip that an invoice sold, which the till may not sell any more. */
export interface Traveller extends Passenger, Pick<TravelBooking, 'metadata'> {
  product_id: WireId
}

export const travellersOf = ({ items }: Invoice): Traveller[] =>
  (items ?? []).flatMap(({ product_id, travel_booking }) =>
    (travel_booking?.passengers ?? []).flatMap((one) =>
      one?.full_name || one?.document_id
        ? { ...one, product_id, metadata: travel_booking!.metadata }
        : [],
    ),
  )

/**
 * Who travels on each line. Where a trip has several, each goes on with those whom the last one left; and
 * whoever has no seat there any more, as the sea was too rough, takes a free one of another trip.
 */
function seating(cart: Cart, travellers: readonly Traveller[]): Map<PosCartLine, Traveller[]> {
  const seated = new Map<PosCartLine, Traveller[]>()
  let waiting = [...travellers]
  const seat = (line: PosCartLine, isFor: (one: Traveller) => boolean) => {
    const there = seated.get(line) ?? []
    const taken = waiting.filter(isFor).slice(0, line.quantity - there.length)
    waiting = waiting.filter((one) => !taken.includes(one))
    seated.set(line, [...there, ...taken])
  }
  for (const line of cart) seat(line, ({ product_id }) => sameId(product_id, line.id))
  for (const line of cart) if (tripOf(line)) seat(line, () => true)
  return seated
}

export const seatedOn = (
  line: PosCartLine,
  cart: Cart,
  travellers: readonly Traveller[] = [],
): Traveller[] => seating(cart, travellers).get(line) ?? []

/** Their seat goes with them, unless somebody without one gets it. */
export function withoutTraveller(
  { cart, correction }: Sale,
  line: PosCartLine,
  gone: Traveller,
): Partial<Sale> {
  const travellers = correction?.travellers ?? []
  const others = travellers.filter((one) => one !== gone)
  const seatsTaken = (by: readonly Traveller[]) => [...seating(cart, by).values()].flat().length
  return {
    cart:
      seatsTaken(others) === seatsTaken(travellers)
        ? [...cart]
        : withQuantity(cart, line, line.quantity - 1),
    correction: correction && { ...correction, travellers: others },
  }
}

export function bookingOn(
  line: PosCartLine,
  { cart, correction }: Sale,
): TravelBooking | undefined {
  const seated = seatedOn(line, cart, correction?.travellers)
  if (!seated[0]) return undefined
  const passengers = seated.map(({ full_name, document_id }) => ({ full_name, document_id }))
  const own = seated.find(({ product_id }) => sameId(product_id, line.id))
  const { metadata } = own ?? bookingOf(tripOf(line)!, passengers)
  return { seats: line.quantity, passengers, metadata }
}
