/*
 * Checks the way of a place from the stored row through the form to the payload: event times, the
 * slug, emptied fields and the limits on capacity and dates. Most cases go through valuesOf and
 * payloadOf together, as the editor does.
 */
import { expect, test } from 'vitest'
import type { Place } from '@/market/records'
import { checkPlace, payloadOf, PLACE_FORM_DEFAULTS, shownSlugOf, valuesOf } from './placeValues'

const FAIR: Place = { id: 1, slug: 'feria', name: 'Feria', place_type: 'fair' }

// A time with an offset comes back in UTC, so 18:00 at -04:00 becomes 22:00. Text that is no date
// is sent as null.
test.each([
  ['2027-01-02T18:00', '2027-01-02T18:00'],
  ['2027-01-02T18:00:00', '2027-01-02T18:00'],
  ['2027-01-02T18:00:00.000Z', '2027-01-02T18:00'],
  ['2027-01-02T18:00:00-04:00', '2027-01-02T22:00'],
  ['0027-01-02T18:00', '2027-01-02T18:00'],
  ['pronto', null],
])('an event that begins at %s is sent back as %s', (event_start_date, sent) => {
  expect(payloadOf(valuesOf({ ...FAIR, event_start_date })).event_start_date).toBe(sent)
})

// Null follows the name, while an empty text shows as empty but still falls back on the name when
// sent.
test.each([
  [null, 'Líder', 'l-der', 'l-der'],
  ['mio', 'Líder', 'mio', 'mio'],
  ['', 'Líder', '', 'l-der'],
])('the slug %j of "%s" shows as "%s" and is sent as "%s"', (slug, name, shown, sent) => {
  const values = { ...PLACE_FORM_DEFAULTS, slug, name }
  expect(shownSlugOf(values)).toBe(shown)
  expect(payloadOf(values).slug).toBe(sent)
})

test('an emptied field is cleared, and a capacity of 0 stays', () => {
  const values = valuesOf({ ...FAIR, description: 'Sábados', capacity: 0 })
  expect(payloadOf({ ...values, description: ' ' })).toMatchObject({
    description: null,
    capacity: 0,
    location: { city: null, address: null },
  })
  expect(payloadOf({ ...values, capacity: '' }).capacity).toBeNull()
})

test('a capacity must be a whole number, and a fair must end after it begins', () => {
  // The point in 1.200 separates thousands, whereas the comma in 12,5 below marks a fraction.
  const fair = { ...valuesOf(FAIR), capacity: '1.200', start: '2027-01-02T18:00' }
  expect(checkPlace({ ...fair, end: '2027-01-03T02:00' })).toEqual({ capacity: false, end: false })
  expect(payloadOf(fair).capacity).toBe(1200)
  const wrong = { ...fair, capacity: '12,5', end: '2027-01-01T18:00' }
  expect(checkPlace(wrong)).toEqual({ capacity: expect.any(String), end: expect.any(String) })
  // A mall has no such fields, so they aren't checked.
  expect(checkPlace({ ...wrong, place_type: 'mall' }).end).toBe(false)
})
