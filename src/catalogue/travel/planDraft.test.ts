/*
 * Checks the path of a plan from its stored form to the texts of a draft and back, and the
 * questions and warnings raised on the way. Several tests depend on the present time, which comes
 * from a clock shared by the whole module and set from a reply's date header. Dates in 2099 stand
 * for the future.
 */
import { expect, test, vi } from 'vitest'
import { compareClocks } from '@/core/dates/backendClock'
import {
  bodyOf,
  draftOf,
  firstObjection,
  leftBehind,
  pastDoubt,
  questionBeforeMoving,
  restored,
} from './planDraft'

test('a plan comes out of its form unchanged, and each empty field has its own empty value', () => {
  const plan = {
    destination: 'Mérida',
    departure_at: '2027-02-12T07:05',
    faq: [{ question: '¿Frío?' }],
    min_participants: 4,
  }
  // Blank entries of a list go and the others are trimmed. An empty capacity becomes 0, while an
  // empty duration becomes null, as bodyOf converts the capacity a second time without the null.
  expect(bodyOf(draftOf({ ...plan, includes: [' Bus ', '', 'Posada'] }))).toMatchObject({
    ...plan,
    includes: ['Bus', 'Posada'],
    total_capacity: 0,
    duration_days: null,
    return_at: null,
    testimonials: [],
    metadata: {},
    is_active: true,
    is_public_visible: false,
  })
})

test('a plan that is corrected abroad keeps its departure time', () => {
  // Any zone other than Venezuela's would do: the result must not follow the device.
  vi.stubEnv('TZ', 'Europe/Madrid')
  const sent = (departure_at: string) => bodyOf(draftOf({ departure_at })).departure_at
  // Venezuela is four hours behind UTC, so 12:00Z is 08:00 there. The next time has no zone and
  // counts as Venezuelan already, so it stays as it is.
  expect(sent('2027-02-12T12:00:00.000Z')).toBe('2027-02-12T08:00')
  expect(sent('2027-02-12T08:00')).toBe('2027-02-12T08:00')
  vi.unstubAllEnvs()
})

test('a trip that leaves on "12/02/27" can be booked', () => {
  // A year typed with two digits reaches the draft as 0027, and gets its century when the body is
  // made.
  const typed = { ...draftOf(), departure_at: '0027-02-12T08:00' }
  expect(bodyOf(typed).departure_at).toBe('2027-02-12T08:00')
})

// Each row replaces a field or two of a plan that has no objection itself, which the first row
// proves. "{}" and "[]" are valid JSON of the wrong shape, and the null among the links must be
// passed over without an error.
test.each([
  [{}, undefined],
  [{ destination: ' ' }, 'El destino es obligatorio'],
  [{ total_capacity: '' }, 'Escribe la capacidad total del viaje'],
  [{ total_capacity: '0' }, 'Escribe la capacidad total del viaje'],
  [
    { departure_at: '2027-02-20T08:00', return_at: '2027-02-15T18:00' },
    'El retorno es antes de la salida',
  ],
  [{ faq: '{}' }, 'El campo faq debe ser un JSON array válido'],
  [{ metadata: '{hotel' }, 'El campo metadata debe ser un JSON objeto válido'],
  [{ contact_info: '[]' }, 'El campo contact_info debe ser un JSON objeto válido'],
  [{ tiktok_url: 'javascript:alert(1)' }, 'TikTok: usa una dirección que empiece con https://'],
  [
    { external_links: '[null, {"url": "data:x"}]' },
    'Enlaces externos JSON: usa una dirección que empiece con https://',
  ],
])('%j is answered with %s', (typed, text) =>
  expect(
    firstObjection({ ...draftOf({ destination: 'Mérida', total_capacity: 1 }), ...typed })?.text,
  ).toBe(text),
)

test('moving a departure with sold seats asks first', () => {
  const next = { departure_at: '2099-02-20T08:00' }
  const asks = (departure_at: string, booked_count: number) =>
    questionBeforeMoving({ departure_at, booked_count }, next) !== null
  expect(asks('2099-02-13T08:00', 3)).toBe(true)
  expect(asks('2099-02-13T08:00', 0), 'nobody has booked').toBe(false)
  expect(asks('2026-02-13T08:00', 3), 'it has left').toBe(false)
  expect(asks(next.departure_at, 3), 'it stays').toBe(false)
  // Sets the shared clock as a reply from the back end would, by its date header.
  const answerAt = (date: string) =>
    compareClocks(new Response(null, { headers: { date } }), Date.now())
  // 12:01 GMT is 08:01 in Venezuela, one minute after the departure.
  answerAt('Fri, 13 Feb 2099 12:01:00 GMT')
  expect(asks('2099-02-13T08:00', 3), 'it has left, by a clock that is right').toBe(false)
  // Puts the shared clock back. Left in February 2099, it would make January 2099 a past time in
  // the next test.
  answerAt(new Date().toUTCString())
})

test('a past time is doubtful, but not while its year is still being typed', () => {
  // Year 0026 is read as 2026 and has passed, while 0202 may be a year on its way to four digits.
  // An empty field has no time to doubt.
  const doubtful = [
    '2026-01-15T08:00',
    '0026-01-15T08:00',
    '0202-01-15T08:00',
    '2099-01-15T08:00',
    '',
  ]
  expect(doubtful.map((time) => pastDoubt(time) !== false)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ])
})

test('travellers of a departure called off late can go on the next, even without a date', () => {
  const plan = { departure_at: '2026-02-13T08:00', booked_count: 3 }
  // A later date and a date not yet set get the offer. The unchanged departure and another past
  // date do not, as nobody could travel then.
  const offered = ['2099-02-20T08:00', '', plan.departure_at, '2026-02-14T08:00'].map(
    (departure_at) => leftBehind(plan, { departure_at }) !== null,
  )
  expect(offered).toEqual([true, true, false, false])
  // Without a known departure there is none that could have been called off, even with seats sold.
  expect(
    leftBehind({ ...plan, departure_at: null }, { departure_at: '2099-02-20T08:00' }),
  ).toBeNull()
})

// The number comes back as text, as the form holds it. Null and the array are not texts and are
// dropped, and so is the name the form doesn't know.
test('a stored draft gives only the fields of the form', () =>
  expect(restored({ total_capacity: 20, origin: null, faq: [], other: 'x' })).toEqual({
    total_capacity: '20',
  }))
