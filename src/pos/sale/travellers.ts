import { sameId, type WireId } from '@/core/wire'
import type { Passenger, TravelBooking } from '@/store/orders/cartRecords'
import type { Invoice } from '@/store/orders/orderRecords'
import type { PosCartLine } from '../tillRecords'
import { type Cart, unitsIn, withQuantity } from './cart'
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

const ofTrip = (travellers: readonly Traveller[], { id }: PosCartLine) =>
  travellers.filter(({ product_id }) => sameId(product_id, id))

/** Who travels on a line: where a trip has several, each goes on with those whom the last one left. */
export function seatedOn(
  line: PosCartLine,
  cart: Cart,
  travellers: readonly Traveller[] = [],
): Traveller[] {
  const before = cart.slice(0, cart.indexOf(line)).filter(({ id }) => sameId(id, line.id))
  const from = unitsIn(before)
  return ofTrip(travellers, line).slice(from, from + line.quantity)
}

/** Their seat goes with them, unless it went before: then the next one gets it. */
export function withoutTraveller(
  { cart, correction }: Sale,
  line: PosCartLine,
  gone: Traveller,
): Partial<Sale> {
  const travellers = correction?.travellers ?? []
  const seats = unitsIn(cart.filter(({ id }) => sameId(id, line.id)))
  const isSeatGone = ofTrip(travellers, line).length > seats
  return {
    cart: isSeatGone ? [...cart] : withQuantity(cart, line, line.quantity - 1),
    correction: correction && {
      ...correction,
      travellers: travellers.filter((one) => one !== gone),
    },
  }
}

export function bookingOn(
  line: PosCartLine,
  { cart, correction }: Sale,
): TravelBooking | undefined {
  const seated = seatedOn(line, cart, correction?.travellers)
  if (!seated[0]) return undefined
  const passengers = seated.map(({ full_name, document_id }) => ({ full_name, document_id }))
  return { seats: line.quantity, passengers, metadata: seated[0].metadata }
}
