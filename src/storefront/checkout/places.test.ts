/*
 * Follows addresses through a bag with several stores: which one the remaining goods share, how a
 * correction spreads, and what is left once a store has its order. Each step returns new places,
 * so the cases chain the results.
 */
import { expect, test } from 'vitest'
import { PICKUP, placeAt, sharedPlace, withLast, withoutPlaceOf } from './places'

const maracay = placeAt('Calle 5, Maracay')
const caracas = placeAt('Torre Alta, Chacao')
/**
 * The words stay as a suggestion, but no delivery is wanted there until the buyer says so.
 */
const offered = { ...maracay, wanted: false }

test.each([
  ['where it was given last, which is then only offered', maracay, offered],
  ['elsewhere', caracas, maracay],
  ['nowhere', PICKUP, maracay],
])('the last place after an order that went %s', (_, place, last) => {
  const places = { last: maracay, own: { florist: place, pharmacy: caracas } }
  expect(withoutPlaceOf(places, 'florist')).toEqual({ last, own: { pharmacy: caracas } })
})

test("an address that was given up with the flowers isn't used for the medicine after them", () => {
  // The flowers had this address first; now they are picked up.
  const places = { last: maracay, own: { florist: PICKUP } }
  // The florist's pickup counts as an answer, which lets the pharmacy take the last address.
  // Without the florist in the bag nobody has answered, so there is none.
  expect(sharedPlace(places, ['florist', 'pharmacy'])).toEqual(maracay)
  expect(sharedPlace(places, ['pharmacy'])).toBeUndefined()
  const ordered = withoutPlaceOf(places, 'florist')
  expect(sharedPlace(ordered, ['pharmacy', 'florist'])).toBeUndefined()
})

test('the rest of a bag gets no address if the bag has two, nor that of goods taken out', () => {
  const places = { last: maracay, own: { florist: caracas, toys: maracay } }
  expect(sharedPlace(places, ['florist', 'toys', 'bakery'])).toBeUndefined()
  expect(sharedPlace(places, ['florist', 'bakery'])).toEqual(caracas)
})

test('a corrected address holds for all that share it, until something was ordered there', () => {
  const shared = { ...maracay, isShared: true }
  const places = { last: maracay, own: { florist: maracay, pharmacy: maracay, bakery: shared } }
  const { own } = withLast(places, caracas)
  // Only the bakery is marked as shared; equal words alone don't move a place.
  expect(own).toEqual({ ...places.own, bakery: { ...caracas, isShared: true } })
  const ordered = withoutPlaceOf(places, 'florist')
  expect(withLast(withLast(ordered, caracas), PICKUP).own.bakery).toEqual(shared)
})
