/*
 * Checks who sits on which line when an invoice with travellers is corrected. The invoice gives
 * both the cart line and the list of travellers, and seats are worked out again from the two on
 * each call, so a test changes quantities or the list and then reads the names back.
 */
import { expect, test } from 'vitest'
import type { Invoice } from '@/store/orders/orderRecords'
import { soldIn } from '@/store/orders/soldLines'
import { linesOfInvoice, withQuantity } from './cart'
import { correctionOf } from './correction'
import { newSale, type Sale } from './sale'
import { bookingOn, seatedOn, withoutTraveller } from './travellers'

const passengers = ['Josefa', 'Pablo', 'Rosa', 'Luis'].map((full_name) => ({
  full_name,
  document_id: '',
}))
const travel_booking = { seats: 4, passengers, metadata: {} }
const invoice = {
  items: [{ id: 1, product_id: 'betania', quantity: 4, price_usdt: 60, travel_booking }],
} as unknown as Invoice
// The trip's bookings are closed, so the till's catalogue no longer has it.
const trip = linesOfInvoice(soldIn(invoice), [])[0]!

const aboard = (sale: Sale) =>
  sale.cart.flatMap((line) => bookingOn(line, sale)?.passengers.map((one) => one.full_name) ?? [])

test('a passenger who falls ill is taken off, also when the seat was removed before the name', () => {
  const sale: Sale = {
    ...newSale(''),
    cart: [trip],
    correction: correctionOf(invoice, 1),
  }
  const withoutRosa = (before: Sale): Sale => {
    const line = before.cart[0]!
    // This must be the very object from the list, because withoutTraveller finds the passenger by
    // identity, not by name.
    const rosa = before.correction!.travellers!.find(({ full_name }) => full_name === 'Rosa')!
    return { ...before, ...withoutTraveller(before, line, rosa) }
  }
  const seatFirst = { ...sale, cart: withQuantity(sale.cart, sale.cart[0]!, 3) }
  // With 4 seats, removing Rosa leaves one empty, so the quantity drops to 3. With 3 seats, Luis
  // was waiting and takes hers: 3 are filled before and after, so no second seat is removed.
  for (const after of [withoutRosa(sale), withoutRosa(seatFirst)]) {
    expect(after.cart[0]!.quantity).toBe(3)
    expect(aboard(after)).toEqual(['Josefa', 'Pablo', 'Luis'])
  }
  // Two seats at the old price and one at today's: nobody gets two seats.
  const parted = {
    ...sale,
    cart: [
      { ...trip, quantity: 3 },
      { ...trip, quantity: 2 },
    ],
  }
  expect(seatedOn(parted.cart[1]!, parted.cart, sale.correction!.travellers)).toHaveLength(1)
  expect(aboard(parted)).toEqual(['Josefa', 'Pablo', 'Rosa', 'Luis'])
})

test('a passenger who moves to another day stays on the list', () => {
  const sunday = { ...trip, id: 'sunday', service_subtype: 'travel_plan' }
  const plan = { id: 'later', departure_at: '2027-01-03T09:00' }
  const cart = [
    { ...trip, quantity: 3 },
    { ...sunday, quantity: 2, travel_plan_details: plan },
  ]
  const sale: Sale = { ...newSale(''), cart, correction: correctionOf(invoice, 1) }
  expect(aboard(sale)).toEqual(['Josefa', 'Pablo', 'Rosa', 'Luis'])
  // The first line seats three of the four, so Luis gets a free seat here. He was booked on the
  // other trip, so the metadata comes from this line's own plan.
  expect(bookingOn(cart[1]!, sale)).toMatchObject({
    passengers: [{ full_name: 'Luis' }],
    metadata: { plan_id: 'later' },
  })
  // The cashier can also choose who goes.
  const there = sale.correction!.travellers!
  const free = {
    ...sale,
    cart: [
      { ...trip, quantity: 4 },
      { ...cart[1]!, quantity: 1 },
    ],
  }
  // Rosa takes the one free seat on the other trip and her old line goes from 4 to 3. She is
  // listed last because names are read line by line.
  const after = { ...free, ...withoutTraveller(free, free.cart[0]!, there[2]!) }
  expect(after.cart.map(({ quantity }) => quantity)).toEqual([3, 1])
  expect(aboard(after)).toEqual(['Josefa', 'Pablo', 'Luis', 'Rosa'])
  // An added bottle has no seat for anybody.
  const bottle = { ...sunday, service_subtype: null }
  expect(seatedOn(bottle, [bottle], sale.correction!.travellers)).toEqual([])
})
