/*
 * Checks with small tables how trip records of uneven shape turn into pictures, durations and icon
 * kinds.
 */
import { expect, test } from 'vitest'
import type { PublicTrip } from '../records'
import { durationOf, includeKindOf, tripImages } from './tripFacts'

// Sources are never merged, and a string in place of a list counts as empty: "a, b" is passed over
// for "c".
test.each<[Partial<PublicTrip>, string[]]>([
  [{ image_urls: ['a'], travel_plan_details: { gallery_urls: ['b'] }, image_url: 'c' }, ['a']],
  [{ image_urls: [], travel_plan_details: { gallery_urls: ['b', 'c'] } }, ['b', 'c']],
  [{ image_urls: 'a, b', travel_plan_details: null, image_url: 'c' }, ['c']],
  [{}, []],
])('the pictures of %j', (trip, images) => {
  expect(tripImages(trip as PublicTrip)).toEqual(images)
})

test.each([
  [1, '1 día'],
  ['2', '2 días'],
  [0, undefined],
])('a trip of %j days lasts %j', (duration_days, text) => {
  expect(durationOf({ duration_days })).toBe(text)
})

// The first entry also contains "almuerzo", but the vehicle keywords are tried earlier.
test.each([
  ['Almuerzo y paseo en LANCHA', 'vehicle'],
  ['Fotografías del viaje', 'camera'],
  ['Posada', 'other'],
])('"%s" gets the sign of %s', (entry, kind) => {
  expect(includeKindOf(entry)).toBe(kind)
})
