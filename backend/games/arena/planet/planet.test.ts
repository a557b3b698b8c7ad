/*
 * Plays the planet game through its routes, as two users of one backend, and checks answers and
 * balances. The tests share a single world, so bases, items and money left by one are still there
 * in the next. Refused calls come back as objects with the status in refused, which the tests
 * compare like any other answer. Time passes only where a test moves the world's clock.
 */
import { expect, test } from 'vitest'
import { ownBackend } from '../../../server/ownBackend.ts'
import { PEOPLE } from '../../../server/people.ts'
import { userIn } from '../../../server/users.ts'

const { world, call } = await ownBackend()
/**
 * Puts the common path in place of the first space: 'GET state' becomes 'GET
 * /games/td-planet/state'.
 */
const planet = (who: 'maria' | 'luis', request: string, body?: object) =>
  call(who, request.replace(' ', ' /games/td-planet/'), body)

test('a founder explores the next sector and claims it once, and production fills the storage', async () => {
  expect(await planet('maria', 'GET state')).toMatchObject({ needsSettlement: true })
  await planet('maria', 'POST settle', { x: 30, y: 15 })
  expect(await planet('maria', 'POST settle', { x: 3, y: 5 })).toMatchObject({ refused: 409 })
  // This sector touches the base only at a corner, which isn't enough. The next one shares a side
  // with it.
  expect(await planet('maria', 'POST explore', { x: 31, y: 16 })).toMatchObject({ refused: 400 })
  expect(await planet('maria', 'POST explore', { x: 31, y: 15 })).toEqual({ success: true })
  const [{ id: explorationId }] = (await planet('maria', 'GET state')).activeExplorations
  expect(await planet('maria', 'POST explore/claim', { explorationId })).toMatchObject({
    refused: 409,
  })
  // Exactly the length of an expedition with a radar of level 1. A claim is refused only before
  // the end time, so this moment is already good.
  world.clock.pass(10_000)
  const claimed = await planet('maria', 'POST explore/claim', { explorationId })
  expect(claimed).toMatchObject({ success: true })
  expect(await planet('maria', 'POST explore/claim', { explorationId })).toMatchObject({
    refused: 404,
  })
  // A whole day is enough to reach the storage limit, where production stops adding to the stored
  // Coins.
  world.clock.pass(24 * 3_600_000)
  const state = await planet('maria', 'GET state')
  expect(state).toMatchObject({ isStorageFull: true, currentStorage: state.storageLimit })
  const before = Number(state.walletBalance)
  const { amount } = await planet('maria', 'POST claim', {})
  expect((await planet('maria', 'GET state')).walletBalance).toBeCloseTo(before + amount, 2)
})

test('the first store doubles the storage, and a second radar is refused before it is paid', async () => {
  const maria = userIn(world, PEOPLE.maria.id)!
  maria.coins_balance = 5000
  // If the first test has run, this is refused because the base exists, and the answer is ignored.
  // Run alone, it founds the base that the test needs.
  await planet('maria', 'POST settle', { x: 30, y: 15 })
  const { storageLimit } = await planet('maria', 'GET state')
  expect(await planet('maria', 'POST build', { type: 'storage', slot: 1 })).toEqual({
    success: true,
  })
  expect((await planet('maria', 'GET state')).storageLimit).toBe(2 * storageLimit)

  // Read after the store has been paid, so a charge by either of the refused calls below would
  // show.
  const balance = maria.coins_balance
  const refused = { refused: 409, error: 'Ya tienes un radar: tócalo para mejorarlo' }
  const kit = { recipeId: 'build_radar_station', quantity: 1 }
  expect(await planet('maria', 'POST build', { type: 'radar', slot: 2 })).toMatchObject(refused)
  // Forging is a second way to get a radar, so it has to refuse as building does.
  expect(await planet('maria', 'POST forge', kit)).toMatchObject(refused)
  expect(maria.coins_balance).toBe(balance)
})

test("a factory produces what its dialog says, and doesn't change the storage", async () => {
  const before = await planet('luis', 'GET state')
  userIn(world, PEOPLE.luis.id)!.coins_balance = 5000
  expect(await planet('luis', 'POST build', { type: 'factory', slot: 1 })).toEqual({
    success: true,
  })
  const after = await planet('luis', 'GET state')
  // Taking the difference leaves out whatever else the base produces.
  expect(after.coinsPerHour - before.coinsPerHour).toBeGreaterThanOrEqual(10)
  expect(after.storageLimit).toBe(before.storageLimit)
})

test("the last vehicle can't be sold or sent, nor one on an expedition", async () => {
  const sale = { item_key: 'scout_vehicle_v1', quantity: 1, price: 100, currency: 'coins' }
  // The price and currency that come along from the sale aren't read when sending.
  const gift = { ...sale, target_username: 'maria' }
  const last = { refused: 409, error: expect.stringContaining('último') }
  expect(await planet('luis', 'POST market/list', sale)).toMatchObject(last)
  expect(await planet('luis', 'POST market/send', gift)).toMatchObject(last)
  // The general market has its own route and must protect the last vehicle too.
  expect(await call('luis', 'POST /market/list', sale)).toMatchObject(last)

  // With two vehicles, one can leave on the expedition and the other can be sent. The one that
  // then remains is travelling, so the next refusal gives the expedition as its reason.
  world.heldItems.find(
    (row) => row.user_id === PEOPLE.luis.id && row.item_key === sale.item_key,
  )!.quantity = 2
  expect(await planet('luis', 'POST explore', { x: 21, y: 11 })).toEqual({ success: true })
  expect(await planet('luis', 'POST market/send', gift)).toEqual({ success: true })
  const busy = { refused: 409, error: expect.stringContaining('expedición') }
  expect(await planet('luis', 'POST market/send', gift)).toMatchObject(busy)
})

test("a purchase moves the item and its price once, and users can't buy their own offers", async () => {
  const luis = userIn(world, PEOPLE.luis.id)!
  const maria = userIn(world, PEOPLE.maria.id)!
  maria.fires_balance = 100
  const before = luis.fires_balance
  // The offer is Luis's own, so he is refused while it is still open.
  expect(await planet('luis', 'POST market/buy/listing-storage')).toMatchObject({ refused: 400 })
  expect(await planet('maria', 'POST market/buy/listing-storage')).toEqual({ success: true })
  // The offer is gone after one purchase, for the general market as well.
  expect(await call('maria', 'POST /market/buy/listing-storage', {})).toMatchObject({
    refused: 404,
  })
  // The price is 60: Maria goes from 100 to 40, and the seller receives all of it.
  expect([maria.fires_balance, luis.fires_balance]).toEqual([40, before + 60])
  const { items } = await call('maria', 'GET /inventory')
  expect(items).toContainEqual(
    expect.objectContaining({ item_key: 'blueprint_storage', quantity: 1 }),
  )
})
