/*
 * Checks the pure functions that add, correct, change and group cart lines. Most tests build their
 * cart with addLine and pass its result on, so signatures and prices are the real ones and not
 * written by hand.
 */
import { expect, test } from 'vitest'
import type { CartLine } from '@/store/orders/cartRecords'
import { addLine, changeQuantity, groupByStore, type CartAddition } from './cartLines'

const pizza = { id: '7', name: 'Pizza', price_usdt: 8 }
const cheese = { id: '12', name: 'Queso', price_adjustment_usdt: 1.5 }
/**
 * Adds one pizza from store s1 unless the fields say otherwise.
 */
const add = (lines: CartLine[], fields: Partial<CartAddition> = {}) =>
  addLine(lines, { product: pizza, store: { id: 's1', name: 'Uno', slug: 'uno' }, ...fields })

test('the same choice grows its line, at the price it has', () => {
  const once = add([], { modifiers: [cheese] })
  const twice = add(once.lines, { modifiers: [cheese], quantity: 2 })
  expect([once.merged, twice.merged]).toEqual([false, true])
  expect(twice.lines).toMatchObject([{ signature: '7-12', quantity: 3, totalPrice: 28.5 }])
})

test.each<[string, Partial<CartAddition>]>([
  [
    'answers',
    { docForms: [{ template_id: '1', template_name: '', trigger_keyword: '', field_values: {} }] },
  ],
  ['an appointment', { appointment: { hold_id: 'h1' } }],
  ['passengers', { extra: { travel_booking: { seats: 1, passengers: [], metadata: {} } } }],
  ['a CV', { extra: { cv_builder_id: '4' } }],
  ['an offer', { extra: { ogt: { offer_id: '1', claim_id: '2', discount_percent: 50 } } }],
])('a line with %s stays apart', (_, fields) => {
  const { lines } = add(add([]).lines, fields)
  // The cart holds a plain pizza and one with the extra fields. Adding the same fields once more
  // must give a third line, because such lines get a random ending and match no other.
  expect(add(lines, fields).lines).toHaveLength(3)
})

test('a corrected line keeps its place and time, and its name while the goods are the same', () => {
  const docForms = [{ template_id: '1', template_name: '', trigger_keyword: '', field_values: {} }]
  const { lines } = add(add([], { docForms }).lines, { modifiers: [cheese] })
  const added_at = '2026-12-29T14:00:00.000Z'
  const replaces = lines[0]!.signature
  // The goods are the same pizza without options, so the signature survives although the line has
  // answers. The time is set by hand to show that it is carried over and not taken anew.
  const more = add([{ ...lines[0]!, added_at }, lines[1]!], {
    docForms,
    quantity: 2,
    replaces,
  }).lines
  expect(more).toMatchObject([
    { signature: replaces, quantity: 2, added_at },
    { signature: '7-12' },
  ])
  // Now the correction picks cheese, which the second line already has. The replaced line goes,
  // and its unit joins the other: 1 + 1 = 2.
  expect(add(more, { modifiers: [cheese], replaces })).toMatchObject({
    lines: [{ signature: '7-12', quantity: 2 }],
    merged: true,
  })
})

test('the last unit takes its line along, and the delivery of its store', () => {
  const { lines } = add([], { quantity: 2 })
  const delivery = { ...lines[0]!, signature: 'd', is_delivery: true, quantity: 1 }
  // One of two units is left, so the delivery stays. At -2 no goods of the store remain, and the
  // delivery goes with them.
  expect(changeQuantity([...lines, delivery], '7-none', -1)).toContain(delivery)
  expect(changeQuantity([...lines, delivery], '7-none', -2)).toEqual([])
  const [line] = changeQuantity(lines, '7-none', 3)
  expect(line).toMatchObject({ quantity: 5, totalPrice: 40 })
  expect(changeQuantity(lines, '7-none', -2)).toEqual([])
  // An unknown signature changes nothing.
  expect(changeQuantity(lines, 'other', -2)).toEqual(lines)
})

test('a trip gives seats up with their passengers, and gains none', () => {
  const passengers = ['Ana', 'Luis'].map((full_name) => ({ full_name, document_id: '' }))
  const { lines } = add([], {
    quantity: 2,
    extra: { travel_booking: { seats: 2, passengers, metadata: {} } },
  })
  const step = (by: number) => changeQuantity(lines, lines[0]!.signature, by)[0]
  // A trip's maximum is the quantity it has, so 2 + 1 is cut back to 2. One seat less keeps the
  // first passenger and drops the last.
  expect(step(1)).toMatchObject({ quantity: 2 })
  expect(step(-1)?.extra?.travel_booking).toMatchObject({ seats: 1, passengers: [passengers[0]] })
})

test('stores are listed as they came, each with its sum', () => {
  const first = add([]).lines
  const second = add(first, {
    product: { ...pizza, id: '8' },
    store: { id: 's2', name: 'Dos' },
  }).lines
  // This line comes in after the second store's but belongs to s1, which stays first: 8 + 3 × 8 =
  // 32.
  const third = add(second, { product: { ...pizza, id: '9' }, quantity: 3 }).lines
  expect(groupByStore(third)).toMatchObject([
    { store_id: 's1', subtotal: 32, items: { length: 2 } },
    { store_id: 's2', subtotal: 8 },
  ])
})
