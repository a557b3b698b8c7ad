/*
 * Checks how a cart's lines are compared with the store's current catalogue, and what the buyer is
 * then charged. Most cases start from the same two breads with cheese, change one thing in today's
 * product, and read the obstacles as the buyer would. Where a change can be accepted, the updated
 * line is fed back through asAccepted and must raise no obstacle. The last cases add a place and a
 * quote, and follow the fee into the order.
 */
import { expect, test } from 'vitest'
import type { CartLine } from '@/store/orders/cartRecords'
import { bookingOf } from '@/store/products/trips'
import type { Product, Store } from '@/store/records'
import { toBulkOrder } from '../globalCart/bulkOrder'
import { asAccepted, basketOf, goodsOf, placeOf, withoutOrdered } from './basket'
import { newDeliveryLine } from './deliveryPlace'
import { placeAt } from './places'
import type { QuotedDelivery } from './useDeliveryQuote'

/**
 * Only the fields that these tests need, hence the cast. Each unit costs 2.
 */
const line = (signature: string, quantity: number) =>
  ({ signature, quantity, modifiers: [], product: { price_usdt: 2 } }) as unknown as CartLine

test('what was added while the order was on its way stays in the cart', () => {
  // Matched by signature: 3 breads less the 2 ordered leave 1, which costs 2. The coffee is used
  // up and goes, and the juice was never ordered.
  const ordered = [line('bread', 2), line('coffee', 1)]
  const cart = [line('bread', 3), line('coffee', 1), line('juice', 1)]
  expect(withoutOrdered(cart, ordered)).toMatchObject([
    { signature: 'bread', quantity: 1, totalPrice: 2 },
    { signature: 'juice', quantity: 1 },
  ])
})

/**
 * A fixed clock, passed to goodsOf, so that holds and departures don't depend on the day of the
 * run.
 */
const NOW = Date.parse('2026-12-26T12:00:00Z')
const store: Store = { id: 's1', slug: 'uno', name: 'Uno' }
const cheese = { id: 'cheese', name: 'Queso', price_adjustment_usdt: 0.5 }
const bread: Product = { id: '1', name: 'Pan', price_usdt: 2, modifiers: [cheese] }
/**
 * The line as it was put in the cart: 2 × (2 + 0.5) = 5.
 */
const twoBreads = {
  ...line('bread-cheese', 2),
  name: 'Pan',
  product: bread,
  product_id: '1',
  modifiers: [cheese],
}
/**
 * Lays today's changes over the bread and the store, and leaves the line as it was saved.
 */
const goods = (
  today: Partial<Product>,
  lines: CartLine[] = [twoBreads],
  shop: Partial<Store> = {},
) =>
  goodsOf(
    's1',
    lines,
    { store: { ...store, ...shop }, categories: [], products: [{ ...bread, ...today }] },
    NOW,
  )
const quoted = (state: QuotedDelivery['state'], fee: number | null = null) =>
  ({ state, fee }) as QuotedDelivery

test('an old line costs what the store asks now', () => {
  // 2 × (3 + 1) = 8, from today's prices for both the bread and its option.
  const today = goods({ price_usdt: 3, modifiers: [{ ...cheese, price_adjustment_usdt: 1 }] })
  expect(today).toMatchObject({ subtotal: 8, items: [{ totalPrice: 8 }], obstacles: [] })
  // Without a catalogue the line's saved prices count, and nothing is compared.
  expect(goodsOf('s1', [twoBreads], undefined, NOW).subtotal).toBe(5)
})

/**
 * One place is left, 5 - 4, and the line wants two.
 */
const trip = {
  service_subtype: 'travel_plan',
  travel_plan_details: { total_capacity: 5, booked_count: 4 },
}
// Each case leaves less than the two units wanted, or removes the product or its option. Stock may
// come as text, as in the first one.
test.each<[Partial<Product>, string]>([
  [{ stock: '1' }, 'Solo queda 1: Pan'],
  [{ stock: 0 }, 'Agotado: Pan'],
  [{ modifiers: [{ ...cheese, tracks_stock: true, modifier_stock: 0 }] }, 'Agotado: Pan (Queso)'],
  [trip, 'Solo queda 1 cupo: Pan'],
  [{ id: 'other' }, 'Ya no está disponible: Pan'],
  [{ modifiers: [] }, 'Ya no está disponible: Pan (Queso)'],
])('%j is an obstacle', (today, obstacle) => {
  expect(goods(today).obstacles).toEqual([obstacle])
})

test('a new name is an obstacle until its buyer accepts it', () => {
  // The text from the # on isn't shown to the buyer, and the option's obstacle names the product
  // under its new name.
  const lunch = { name: 'Pasta con camarones', modifiers: [{ ...cheese, name: 'Sin queso #frio' }] }
  const { obstacles, changed } = goods(lunch)
  expect(obstacles).toEqual([
    'Cambió lo que elegiste: Pan → Pasta con camarones, Queso → Sin queso (Pasta con camarones)',
  ])
  expect(goods(lunch, [asAccepted(twoBreads, changed[0]!.line)]).obstacles).toEqual([])
  // Capitals, accents and the part after # don't make a new name.
  expect(
    goods({ name: 'PÁN', modifiers: [{ ...cheese, name: 'queso #blanco' }] }).obstacles,
  ).toEqual([])
})

test('an offer that has ended is an obstacle until its buyer takes the line without it', () => {
  const ogt = { offer_id: 'o1', claim_id: 'c1', discount_percent: 50 }
  const chosen = { ...twoBreads, extra: { ogt } }
  // The last argument lists the offers that have ended.
  const after = (one: CartLine) => goodsOf('s1', [one], undefined, NOW, ['o1'])
  const { subtotal, obstacles, changed } = after(chosen)
  // Two amounts that happen to be equal: the subtotal is still half of 5, because the line keeps
  // its offer until the buyer accepts, while the message gives the price of one bread without it,
  // 2 + 0.5.
  expect(subtotal).toBe(2.5)
  expect(obstacles).toEqual(['La oferta de Pan terminó: ahora cuesta $2,50.'])
  expect(after(asAccepted(chosen, changed[0]!.line))).toMatchObject({ subtotal: 5, obstacles: [] })
})

test('a trip with another hour or day is an obstacle until its buyer accepts it, and one without any always is', () => {
  // Sets no booked places, so that only the departure can be an obstacle.
  const leaving = (departure_at: string) => ({
    service_subtype: 'travel_plan',
    travel_plan_details: { total_capacity: 5, departure_at },
  })
  const booked = leaving('2027-02-13T08:00')
  const travel_booking = bookingOf(booked.travel_plan_details, [])
  const chosen = { ...twoBreads, product: { ...bread, ...booked }, extra: { travel_booking } }
  const earlier = leaving('2027-02-13T06:30')
  const { items, obstacles, changed } = goods(earlier, [chosen])
  // The item carries the new hour at once; the obstacle is what stops the order until it is
  // accepted.
  expect(items[0]!.extra?.travel_booking?.metadata.departure_at).toBe('2027-02-13T06:30')
  expect(obstacles).toEqual(['Cambió lo que elegiste: Salida 08:00 → Salida 06:30 (Pan)'])
  expect(goods(earlier, [asAccepted(chosen, changed[0]!.line)]).obstacles).toEqual([])
  // The hour is the same here, so the message compares days, whereas above it compares hours on
  // the same day.
  const later = leaving('2027-02-20T08:00')
  const moved = goods(later, [chosen])
  expect(moved.obstacles).toEqual(['Cambió lo que elegiste: 13/02/2027 → 20/02/2027 (Pan)'])
  expect(goods(later, [asAccepted(chosen, moved.changed[0]!.line)]).obstacles).toEqual([])
  // With no departure there is nothing to accept, and the message names the day that was booked.
  expect(goods(leaving(''), [chosen]).obstacles).toEqual([
    'Ya no está disponible: Pan (13/02/2027)',
  ])
})

test.each<[string, Partial<Product>, Partial<Product>, string]>([
  [
    'a trip that leaves from elsewhere',
    { ...trip, travel_plan_details: { total_capacity: 9, meeting_point: 'Terminal La Bandera' } },
    { ...trip, travel_plan_details: { total_capacity: 9, meeting_point: 'Plaza Altamira' } },
    'Terminal La Bandera → Plaza Altamira',
  ],
  [
    'less of the same',
    { modifiers: [{ ...cheese, linked_product_id: '9', linked_product_qty: 0.5 }] },
    { modifiers: [{ ...cheese, linked_product_id: '9', linked_product_qty: 0.25 }] },
    'Queso (0,5) → Queso (0,25)',
  ],
])('%s is an obstacle until its buyer accepts it', (_, before, now, change) => {
  const product = { ...bread, ...before }
  const chosen = { ...twoBreads, product, modifiers: product.modifiers! }
  const { obstacles, changed } = goods(now, [chosen])
  expect(obstacles).toEqual([`Cambió lo que elegiste: ${change} (Pan)`])
  expect(goods(now, [asAccepted(chosen, changed[0]!.line)]).obstacles).toEqual([])
  // A line saved without these details has nothing to compare, so it raises no obstacle.
  expect(goods(now, [twoBreads]).obstacles).toEqual([])
})

// The link comes from today's catalogue, as the saved option has none. Two breads need two colas
// and one is left, so the message names the cola.
test('a missing product that an option is linked to is an obstacle', () => {
  const cola = { id: '2', name: 'Coca-Cola', price_usdt: 1, stock: 1 }
  const combo = { ...bread, modifiers: [{ ...cheese, linked_product_id: '2' }] }
  const catalogue = { store, categories: [], products: [combo, cola] }
  expect(goodsOf('s1', [twoBreads], catalogue, NOW).obstacles).toEqual(['Solo queda 1: Coca-Cola'])
})

test('a product that now costs nothing without an option is an obstacle', () => {
  // Without an option the total is 0, which is refused; with the cheese each bread costs 0.5.
  const byWeight = { price_usdt: 0, modifiers: [{ ...cheese, group_name: 'Peso' }] }
  const plain = { ...twoBreads, modifiers: [] }
  expect(goods(byWeight, [plain]).obstacles).toEqual(['Ya no está disponible: Pan'])
  expect(goods(byWeight).obstacles).toEqual([])
})

test('lines that exceed the stock together, a closed store and a lapsed hold are obstacles', () => {
  // Each line of 2 would fit into a stock of 3, but together they need 4.
  expect(goods({ stock: 3 }, [twoBreads, twoBreads]).obstacles).toEqual(['Solo quedan 3: Pan'])
  expect(goods({}, [twoBreads], { subscription_status: 'inactive' }).obstacles).toHaveLength(1)
  const heldUntil = (held_until: number) =>
    goods({}, [{ ...twoBreads, appointment: { hold_id: 'h', held_until } }]).obstacles
  // A hold has lapsed at the very millisecond it ends, not one later.
  expect(heldUntil(NOW + 1)).toEqual([])
  expect(heldUntil(NOW)[0]).toContain('venció')
})

test.each([
  ['asking', 'Calculando el costo'],
  ['failed', 'No se pudo cotizar'],
] as const)('nothing is delivered while its quote is %s', (state, refusal) => {
  expect(basketOf(goods({}), placeAt('Chacao'), quoted(state)).refusal).toContain(refusal)
})

test('the latest fee is charged once, with or without a line of its own', () => {
  // Without a line of its own the fee stays apart: 5 + 2.2 = 7.2.
  const beside = basketOf(goods({}), placeAt('Chacao'), quoted('ready', 2.2))
  expect(toBulkOrder(beside)).toMatchObject({
    subtotal_usdt: 5,
    delivery_fee_usdt: 2.2,
    total_usdt: 7.2,
  })

  // Here the delivery is a line in the cart, so its fee is already in the subtotal and the
  // separate fee must be 0, or it would be charged twice. The quote's 2.2 replaces the 1 that the
  // line was made with, and the line's address wins over the other place.
  const withLine = goods({}, [twoBreads, newDeliveryLine(store, 'Altamira', 1, {})])
  const asLine = basketOf(withLine, placeOf(withLine, placeAt('Chacao')), quoted('ready', 2.2))
  expect(toBulkOrder(asLine)).toMatchObject({
    subtotal_usdt: 7.2,
    delivery_fee_usdt: 0,
    total_usdt: 7.2,
    delivery_info: { address: 'Altamira' },
  })
})
