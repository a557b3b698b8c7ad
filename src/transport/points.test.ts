/*
 * Checks how typed texts, map links and loosely shaped locations turn into points, names and
 * links. The first table sets the lenient `parseCoords` beside the strict `pointInText` for the
 * same text; the last test follows a request's locations through the helpers built on such
 * reading.
 */
import { expect, test } from 'vitest'
import { locationCoords, locationLabel, locationLink, tripEnds } from './locations'
import { placeNameFromMapLink } from './mapLinks'
import { haversineKm, isValidPoint, parseCoords, pointInText } from './points'

const MAPS = 'https://www.google.com/maps'
const HERE = { lat: 10.5, lng: -66.9 }

// Each row holds a text, what `parseCoords` finds and what `pointInText` accepts. In the fourth,
// the first takes the centre of the view after "@", the second the pin after "!3d". After "Piso 2,
// 4:" only the strict one skips to the link. Decimal commas make "10,5 -66,9" read as 10 and 5,
// which the strict one refuses.
test.each([
  ['10.5, -66.9', HERE, HERE],
  [' 10.5 -66.9', HERE, HERE],
  ['10.5,+-66.9', HERE, HERE],
  [`${MAPS}/place/X/@10.1,-66.1,15z/data=!3d10.5!4d-66.9`, { lat: 10.1, lng: -66.1 }, HERE],
  [`${MAPS}/data=!3d10.5!4d-66.9`, HERE, HERE],
  [`${MAPS}?q=Casa&daddr=10.5%2C-66.9`, HERE, HERE],
  [`Piso 2, 4: ${MAPS}?q=10.5,-66.9`, { lat: 2, lng: 4 }, HERE],
  ['Calle 5, 10', { lat: 5, lng: 10 }, null],
  [`${MAPS}?q=Calle+5,+10`, { lat: 5, lng: 10 }, null],
  ['10,5 -66,9', { lat: 10, lng: 5 }, null],
  ['91, -66.9', { lat: 91, lng: -66.9 }, null],
  ['10.5;-66.9', null, null],
])('the numbers and the point of %s', (text, numbers, point) => {
  expect(parseCoords(text)).toEqual(numbers)
  expect(pointInText(text)).toEqual(point)
})

test('points lie on the earth, and are measured', () => {
  // The limits themselves, 90 and 180, still belong to the earth.
  expect(isValidPoint({ lat: 90, lng: -180 })).toBe(true)
  expect(isValidPoint({ lat: 90.0001, lng: 0 })).toBe(false)
  const [caracas, maracaibo] = [parseCoords('10.4806,-66.9036'), parseCoords('10.6427,-71.6125')]
  expect(haversineKm(caracas, maracaibo)).toBeCloseTo(515.05, 1)
  // Half a point can't be measured, which gives null rather than NaN or 0.
  expect(haversineKm(HERE, { lat: 1, lng: null })).toBeNull()
})

// A pair of numbers is no name, so a `q` beside it is used instead. "%E0%A4" is an incomplete
// UTF-8 sequence, on which `decodeURIComponent` throws; the result must be null.
test.each([
  ['/place/Plaza+Venezuela/@10.5,-66.9,17z', 'Plaza Venezuela'],
  ['/search/10.5,-66.9', null],
  ['/search/10.5,-66.9?q=Sambil', 'Sambil'],
  ['/place/%E0%A4', null],
])('the name in a link to %s', (path, name) => {
  expect(placeNameFromMapLink(MAPS + path)).toBe(name)
})

test("a request's place gives its point, its name and its link", () => {
  // Zeros are a real point and mustn't count as missing.
  expect(locationCoords({ coords: { lat: 0, lng: 0 } })).toEqual({ lat: 0, lng: 0 })
  // When `coords` lacks a half, the location's own `lat` and `lon` are used together; the 1 from
  // `coords` isn't mixed in.
  expect(locationCoords({ coords: { lat: null, lng: 1 }, lat: '10.5', lon: -66.9 })).toEqual(HERE)
  const street = { address: 'Calle 5, 10' }
  expect([locationLabel(street), locationLink(street)]).toEqual(['Calle 5, 10', null])
  // The street has no point, so the destination comes from the route snapshot.
  expect(
    tripEnds({ to_location: street, route_snapshot: { to: { lat: 10.5, lon: -66.9 } } }),
  ).toEqual({ from: null, to: HERE })

  const link = `${MAPS}?q=10.5,-66.9`
  expect(locationLabel({ address: link })).toBe('10.5, -66.9')
  expect(locationLabel({ address: link }, 'La Espiga')).toBe('La Espiga')
  expect(locationLabel({ link })).toBe('Ubicación')
  // Text around a link is the label, whichever of the two comes first.
  const floor = 'Edif. Roble, piso 3, 0412-5551111'
  for (const address of [`${link} ${floor}`, `${floor}\n${link}`]) {
    expect([locationLabel({ address }), locationLink({ address })]).toEqual([floor, link])
  }
  // A `link` that isn't a web address is passed over for the one in the address.
  expect(locationLink({ link: 'javascript:alert(1)', address: link })).toBe(link)
  expect(locationLink({ coords: HERE })).toBe(`${MAPS}/search/?api=1&query=10.5%2C-66.9`)
})
