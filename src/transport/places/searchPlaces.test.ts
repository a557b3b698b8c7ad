/*
 * Tests the place search and the naming of a point without a network. `get` plays the back end's
 * geocoder and `mapService`, in the place of `fetch`, the map service; `answer` sets what both of
 * them find. The places lie due north of `proximity` at a chosen distance, so that the expected
 * order can be read from the kilometres.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { reverseGeocode } from './geocoders'
import { searchPlaces } from './searchPlaces'

/**
 * Vitest lifts `vi.mock` above the imports, so `get` has to be lifted with it to exist when the
 * factory runs.
 */
const get = vi.hoisted(() => vi.fn())
vi.mock('@/core/net/http', () => ({ http: { get } }))
vi.mock('@/core/settings', () => ({ MAP_KEY: 'k', MAP_SERVICE_ORIGIN: 'https://maps.example' }))
const mapService = vi.fn()
vi.stubGlobal('fetch', mapService)
vi.spyOn(console, 'warn').mockReturnValue()

const proximity = { lat: 10, lng: -66 }
/**
 * On a sphere with a radius of 6371 km, a degree of latitude is 6371 × π / 180 ≈ 111.195 km.
 */
const north = (km: number) => ({ lat: 10 + km / 111.195, lng: -66 })
const own = (name: string, km: number, city?: string) => ({ name, city, ...north(km) })
/**
 * `center` holds the longitude first.
 */
const theirs = (text: string, km: number) => ({ text, center: [-66, north(km).lat] })

function answer(results: object[], features: object[] = []) {
  get.mockResolvedValue({ results })
  // Builds a new response for each call, because a body can be read only once.
  mapService.mockImplementation(async () => Response.json({ features }))
}
const namesFor = async (...search: Parameters<typeof searchPlaces>) =>
  (await searchPlaces(...search)).map(({ shortLabel }) => shortLabel)

// Clears the recorded calls but keeps the implementations, so `console.warn` stays muted.
beforeEach(() => void vi.clearAllMocks())

test('both geocoders are asked from the third letter on, and a place is listed once', async () => {
  // "Nowhere" has no point and is dropped. "SAMBIL" differs from "Sambil" only in its case and
  // shares its point, so the first one found stays.
  answer([own('Sambil', 3), { name: 'Nowhere' }], [theirs('SAMBIL', 3)])
  expect(await searchPlaces(' sa ')).toEqual([])
  expect(await searchPlaces('sam', { proximity })).toMatchObject([{ source: 'photon' }])
  // A single call is recorded: " sa " has two letters once trimmed and asks nobody.
  expect(get.mock.calls.map(([, { params }]) => params)).toEqual([
    { q: 'sam', limit: 8, near_lat: 10, near_lng: -66 },
  ])
  expect(mapService.mock.lastCall![0]).toBe(
    'https://maps.example/geocoding/sam.json?key=k&limit=6&language=es&country=ve&autocomplete=true&proximity=-66%2C10',
  )
})

test('a full match goes before nearness, and the right city before both', async () => {
  answer([own('Sambil', 3, 'Caracas')], [theirs('Sambil Chacao', 12)])
  expect(await namesFor('sambil chacao', { proximity })).toEqual(['Sambil Chacao', 'Sambil'])

  answer([own('Plaza A', 1, 'Caracas'), own('Plaza B', 30), own('Plaza C', 130, 'Mérida')])
  expect(await namesFor('plaza', { proximity })).toEqual(['Plaza A', 'Plaza B', 'Plaza C'])
  // "merida" finds "Mérida" without its accent and lifts a place 130 km away above one at 1 km.
  expect(await namesFor('plaza merida', { proximity })).toEqual(['Plaza C', 'Plaza B', 'Plaza A'])
  expect(await namesFor('plaza', { localContextText: 'MERIDA', limit: 1 })).toEqual(['Plaza C'])
})

test("when one geocoder can't be reached, the other's places still show", async () => {
  answer([own('Propia', 1)], [theirs('Ajena', 1)])
  // Fails just the next call, so the search after it gets the map service's answer again.
  mapService.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  expect(await namesFor('calle')).toEqual(['Propia'])
  get.mockRejectedValueOnce(new Error('down'))
  expect(await namesFor('calle')).toEqual(['Ajena'])
})

test('a point is named after the nearest place, or not at all', async () => {
  answer([], [{ place_name: ' Chacao, Caracas ', text: 'Chacao' }])
  expect(await reverseGeocode(proximity)).toBe('Chacao, Caracas')
  expect(mapService.mock.lastCall![0]).toBe('https://maps.example/geocoding/-66%2C10.json?key=k')
  // This body isn't JSON; the failure to read it must end in null, not in an exception.
  mapService.mockResolvedValue(new Response('<html>'))
  expect(await reverseGeocode(proximity)).toBeNull()
})
