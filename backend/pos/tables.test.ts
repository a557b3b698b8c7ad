/*
 * Tests how table accounts hold stock for nights, rooms and boat seats through saving, selling,
 * correcting, cancelling and clearing. The tests drive the real routes through call, and read the
 * counters straight from the world's own objects. Before each test the tables are emptied and the
 * room, night and boat are set up again. Most expectations are triples of nights, rooms and seats
 * left, out of 2, 2 and 12 unless a test changes them.
 */
import { beforeEach, expect, test } from 'vitest'
import { tripOf } from '@/store/products/trips'
import type { Product, ProductModifier, TravelPlan } from '@/store/records'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'
import { storeIn } from '../server/stores.ts'

// A guest house: its nights are counted options, and its guests can book a boat.
const { world, call } = await ownBackend()
const { id } = STORES.espiga
let room: Product
let night: ProductModifier
let plan: TravelPlan
let boat: Product

/**
 * Built at the time of the call, because room and night are assigned anew before each test.
 */
const nights = (quantity: number) => ({ id: room.id, quantity, modifiers: [night] })
const seats = (quantity: number) => ({ id: 'boat', quantity, modifiers: [] })
type Line = ReturnType<typeof nights>

const tabOf = (label: string) => world.tableTabs.find((tab) => tab.table_label === label)
/**
 * Sends the version that the table has now, so the save isn't refused as outdated. A table's first
 * save sends null, which counts as version 1, and so yields version 2.
 */
const save = (label: string, ...lines: (Line | ReturnType<typeof seats>)[]) =>
  call('sofia', `PUT /store/${id}/tables/${encodeURIComponent(label)}`, {
    cart_items: lines.map((line) => ({ ...line, name: '', price_usdt: 1 })),
    total_usdt: 0,
    previous_version: tabOf(label)?.version ?? null,
  })
/**
 * An empty label sells outside any table. The payment argument is spread last, so a meta given
 * there replaces the one with the table's version.
 */
const sell = (label: string, lines: (Line | ReturnType<typeof seats>)[], payment = {}) =>
  call('sofia', 'POST /store/order/create', {
    store_id: id,
    items: lines.map(({ id: product_id, ...line }) => ({ ...line, product_id, doc_forms: [] })),
    type: 'dine_in',
    table_number: label,
    payment_method: {
      source: 'pos',
      cash_usdt: 20,
      meta: { table_version: tabOf(label)?.version },
      ...payment,
    },
  })
/** The nights, rooms and seats that are left. */
const left = () => [night.modifier_stock, room.stock, 12 - Number(plan.booked_count)]

beforeEach(() => {
  world.tableTabs = []
  const { products } = storeIn(world, id)
  const trip = storeIn(world, STORES.brisa.id).products.find(tripOf)!
  // A copy with its own count, so that bookings here don't touch the other store's trip.
  plan = { ...tripOf(trip)!, total_capacity: 12, booked_count: 0 }
  boat = { ...trip, id: 'boat', travel_plan_details: plan }
  products.push(boat)
  // These are the world's own objects, not copies, so setting their stock reaches the backend and
  // sales show up in them.
  room = products.find(({ modifiers }) => modifiers?.[0]?.tracks_stock)!
  night = room.modifiers![0]!
  night.modifier_stock = 2
  room.stock = 2
})

test("a table's account keeps its nights and seats until they are removed unpaid", async () => {
  await save('Mesa 1', nights(1), seats(6))
  expect(left()).toEqual([1, 1, 6])
  await save('Mesa 1', nights(1), seats(4))
  await save('Mesa 2', nights(1), seats(8))
  // Mesa 1 went from six seats to four, and the eight left all go to Mesa 2.
  expect(left()).toEqual([0, 0, 0])
  expect((await sell('', [seats(1)])).error).toContain('Sin cupos')
  // The account is saved all the same: it gets the next seats that are given back.
  expect(await save('Mesa 3', nights(1), seats(1))).toMatchObject({ version: 2 })
  await save('Mesa 2')
  // Mesa 2 returns a night and eight seats, and Mesa 3 holds one of each: 12 - 4 - 1 = 7 seats.
  expect(left()).toEqual([0, 0, 7])
})

test("a room promised to two tables doesn't keep the other rooms from being sold", async () => {
  const family = room.modifiers!.find(({ name }) => name === 'Pollo')!
  family.modifier_stock = 1
  room.stock = 3
  await save('Mesa 1', nights(2))
  await save('Mesa 2', nights(1))
  // Three nights are promised out of two, hence -1. The third has no room behind it, so the room
  // count drops by two, from 3 to 1.
  expect(left()).toEqual([-1, 1, 12])
  await sell('', [{ id: room.id, quantity: 1, modifiers: [family] }])
  expect(left()).toEqual([-1, 0, 12])
  const { order } = await sell('Mesa 1', [nights(2)])
  await save('Mesa 1')
  // The guests already sleep there: their invoice can be corrected, but not for a third night.
  const meta = { corrects: order.invoice_number }
  // Correcting the invoice makes its own two nights available again, but no more.
  expect((await sell('', [nights(3)], { meta })).error).toContain('Solo quedan 2')
  await sell('', [nights(1)], { meta })
  await call('luis', `POST /store/order/${order.id}/credit-note`, { reason: 'Error' })
  await save('Mesa 2')
  // One night remains sold after the correction, and one room went with the other option: 2 - 1
  // nights, 3 - 2 rooms.
  expect(left()).toEqual([1, 1, 12])
})

test('paying an account takes no stock again; only what is voided or removed unpaid comes back', async () => {
  await save('Mesa 1', nights(2), seats(3))
  const { order } = await sell('Mesa 1', [nights(1), seats(3)])
  expect(left()).toEqual([0, 0, 9])
  // A waiter saves the account before the till has cleared it.
  await save('Mesa 1', nights(2), seats(5))
  // One night and three seats are paid; of the new account one night and two seats are unpaid. In
  // total five seats are taken, 12 - 5 = 7.
  expect(left()).toEqual([0, 0, 7])
  await save('Mesa 1', nights(1), seats(2))
  // The till has now removed the paid lines. What stays on the account is what was unpaid before,
  // so nothing moves.
  expect(left()).toEqual([0, 0, 7])
  await save('Mesa 1')
  // The unpaid night and two seats come back, while the paid ones stay taken until the credit
  // note.
  expect(left()).toEqual([1, 1, 9])
  await call('luis', `POST /store/order/${order.id}/credit-note`, { reason: 'Error' })
  expect(left()).toEqual([2, 2, 12])
})

test('guests keep their room when their sale by QR is cancelled before the table was cleared', async () => {
  await save('Mesa 1', nights(1))
  const { order } = await sell('Mesa 1', [nights(1)], { source: 'pos_qr' })
  await call('sofia', `POST /store/order/${order.id}/status`, { status: 'cancelled' })
  // The cancelled line is owed by the table again, so its night isn't released until the account
  // is emptied.
  expect(left()).toEqual([1, 1, 12])
  await save('Mesa 1')
  expect(left()).toEqual([2, 2, 12])
})

test('guests who pay after their boat has left have no seat on the next one', async () => {
  await save('Mesa 1', seats(2))
  const next = { ...plan, id: 'next', booked_count: 0 }
  // The product now offers another trip, while Mesa 1 still holds seats on the first.
  boat.travel_plan_details = next
  await save('Mesa 2', seats(1))
  const { order } = await sell('Mesa 1', [seats(2)])
  expect(order.items[0].travel_booking.metadata.plan_id).toBe(plan.id)
  await save('Mesa 1')
  // Sells the corrected invoice before crediting the old one, so for a moment both exist and the
  // seats mustn't be counted twice.
  const correct = async (before: typeof order, quantity: number) => {
    const meta = { corrects: before.invoice_number }
    const { order: corrected } = await sell('', [seats(quantity)], { meta })
    await call('luis', `POST /store/order/${before.id}/credit-note`, { reason: 'Error' })
    return corrected
  }
  // One of the two never came, and is refunded.
  const one = await correct(order, 1)
  // This is Mesa 2's seat; the refund belonged to the earlier boat.
  expect(next.booked_count).toBe(1)
  // Another guest joins for the next boat: one seat, however often the invoice is corrected.
  await correct(await correct(one, 2), 2)
  // Mesa 2's seat and that of the guest who joined; the second correction adds none.
  expect(next.booked_count).toBe(2)
})

test("unpaid seats of an earlier boat aren't given back to the next one", async () => {
  await save('Mesa 1', seats(1))
  const next = { ...plan, id: 'next', booked_count: 5 }
  boat.travel_plan_details = next
  await save('Mesa 1', seats(2))
  await save('Mesa 1', seats(1))
  await save('Mesa 1')
  // The second seat was booked on this trip and returned, 5 + 1 - 1. The first belonged to the
  // earlier boat, so removing it changes nothing here.
  expect(next.booked_count).toBe(5)
})
