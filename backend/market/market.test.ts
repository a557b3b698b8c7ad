/*
 * Checks that a fair leaves the list of places after its last day while its own page still
 * answers.
 */
import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { storeDayOf } from '../server/storeDays.ts'

const { world, call } = await ownBackend()

test('the market lists a fair until it closes, in the time of Venezuela', async () => {
  const fair = world.places.find(({ place_type }) => place_type === 'fair')!
  const listed = async () => (await call(null, 'GET /market/places?type=fair')).places.length
  // Taking both days from storeDayOf keeps the test independent of the time zone of the machine.
  const [yesterday, today] = [-1, 0].map((days) => storeDayOf(Date.now() + days * 86_400_000))
  fair.event_end_date = `${today}T23:59:59`
  expect(await listed()).toBe(1)
  fair.event_end_date = `${yesterday}T23:59`
  expect(await listed()).toBe(0)
  expect(await call(null, `GET /market/places/${fair.slug}`)).toHaveProperty('stores')
})
