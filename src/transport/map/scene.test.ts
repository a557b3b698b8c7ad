/*
 * Checks what the map shows for given contents: the line drawn, the route chosen among several,
 * the corners that the camera frames, and the address of the style. The first and third go through
 * `sceneOf`, so they cover the search for lines as well.
 */
import { expect, test } from 'vitest'
import { resolveMapStyleUrl } from './mapStyle'
import { findLineString, pickShortestRouteGeometry } from './routeLines'
import { type MapContents, sceneOf } from './scene'

/**
 * Each value is both longitude and latitude: `positions(3, 4)` is [[3, 3], [4, 4]].
 */
const positions = (...values: number[]) => values.map((value) => [value, value])
const line = (...values: number[]) => ({ type: 'LineString', coordinates: positions(...values) })
const at = (value: number) => ({ lat: value, lng: value })
const ends = { fromCoords: at(1), toCoords: at(2) }
const parts = { type: 'MultiLineString', coordinates: [positions(3, 4), positions(5, 6, 7)] }
/**
 * The first feature has no geometry, so the search has to go on to the second.
 */
const features = [
  { type: 'Feature', geometry: null },
  { type: 'Feature', geometry: line(3, 4) },
]
const collection = JSON.stringify({ type: 'FeatureCollection', features })

// In the last two cases no line is left, by one bad position of two or by broken JSON, so a
// straight one joins the ends.
test.each([
  [collection, line(3, 4)],
  [parts, line(5, 6, 7)],
  [{ type: 'Feature', properties: { route: line(3, 4) } }, line(3, 4)],
  [line(3, NaN), line(1, 2)],
  ['{', line(1, 2)],
])('the route drawn for %j', (routeGeometry, drawn) => {
  expect(sceneOf({ ...ends, routeGeometry }).route?.geometry).toEqual(drawn)
})

test('of several routes, the shortest that has a line is taken', () => {
  const routes = [
    { geometry: line(1, 2) },
    { distance_km: 5, geometry: line(2, 3) },
    { summary: { distanceKm: '3.2' }, geometry: collection },
    { distance_km: 1 },
  ]
  // The route of 1 km has no line, so the one of 3.2 km wins over 5 km and over the unmeasured
  // one.
  expect(pickShortestRouteGeometry(routes)).toEqual(line(3, 4))
  expect(findLineString(parts)).toBeNull()
})

// A latitude of 91 is invalid, so that driver is ignored and the camera frames both ends. Equal
// corners stand for a single point, and null for nothing to frame.
test.each<[MapContents, number[] | null]>([
  [{ ...ends, view: 'route', routeGeometry: line(3, 4), driverCoords: at(9) }, [3, 4]],
  [{ ...ends, view: 'driver', driverCoords: at(9) }, [9, 9]],
  [{ ...ends, view: 'driver', driverCoords: at(91) }, [1, 2]],
  [{ fromCoords: at(1), view: 'destination', pickEnabled: true, pickedCoords: at(5) }, [5, 5]],
  [{ view: 'destination' }, null],
])('the camera for %j', (contents, corners) => {
  const { bounds } = sceneOf(contents)
  expect(bounds && [bounds.sw, bounds.ne]).toEqual(corners && positions(...corners))
})

// The key is encoded, and an address that brings its own keeps it. Without a key, the given
// address isn't used.
test.each([
  ['https://m.example/{key}/s.json', 'a b', 'https://m.example/a%20b/s.json'],
  ['https://m.example/s.json?key=own', 'k', 'https://m.example/s.json?key=own'],
  ['https://m.example/s.json?v=2', 'k', 'https://m.example/s.json?v=2&key=k'],
  ['', 'k', 'https://api.maptiler.com/maps/streets-v2/style.json?key=k'],
  ['https://m.example/s.json', '', ''],
])('the style of "%s" with the key "%s"', (url, key, style) => {
  expect(resolveMapStyleUrl(url, key)).toBe(style)
})
