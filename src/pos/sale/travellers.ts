import { sameId, type WireId } from '@/core/wire'
import type { Passenger, TravelBooking } from '@/store/orders/cartRecords'
import type { Invoice } from '@/store/orders/orderRecords'
import { bookingOf, tripOf } from '@/store/products/trips'
import type { PosCartLine } from '../tillRecords'
import { type Cart, withQuantity } from './cart'
import type { Sale } from './sale'

/** A passenger of a trip that an invoice sold. The till may no longer offer that trip. */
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
 * The passengers on each line. Several lines of one trip are filled in order. A passenger
 * without a seat on their own trip gets a free one on another trip of the sale.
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

/** Another trip of the sale that has a seat without a name. */
export function otherTripFor(
  line: PosCartLine,
  cart: Cart,
  travellers: readonly Traveller[] = [],
): PosCartLine | undefined {
  const seated = seating(cart, travellers)
  return cart.find(
    (one) => !sameId(one.id, line.id) && tripOf(one) && seated.get(one)!.length < one.quantity,
  )
}

/**
 * Takes a passenger off a trip, onto the other one if that has a seat for them. Their old seat
 * is removed, too, unless a passenger without a seat gets it.
 */
export function withoutTraveller(
  { cart, correction }: Sale,
  line: PosCartLine,
  gone: Traveller,
): Partial<Sale> {
  const before = correction?.travellers ?? []
  const other = otherTripFor(line, cart, before)
  const moved = other && {
    ...gone,
    product_id: other.id,
    metadata: bookingOf(tripOf(other)!, []).metadata,
  }
  const travellers = before.flatMap((one) => (one === gone ? (moved ?? []) : one))
  const seatsTaken = (by: readonly Traveller[]) => {
    const seated = seating(cart, by)
    return cart.filter(({ id }) => sameId(id, line.id)).flatMap((one) => seated.get(one)!).length
  }
  const isFilled = seatsTaken(travellers) === seatsTaken(before)
  return {
    cart: isFilled ? [...cart] : withQuantity(cart, line, line.quantity - 1),
    correction: correction && { ...correction, travellers },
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
