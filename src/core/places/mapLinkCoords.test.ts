/*
 * Checks which coordinates are taken from map links and plain text, and which input yields null.
 */
import { expect, test } from 'vitest'
import { parseMapLinkCoords } from './mapLinkCoords'

test.each([
  ['https://maps.example/place/Caracas/@10.4806,-66.9036,15z', 10.4806, -66.9036],
  ['https://maps.example/?q=10.5, -66.9', 10.5, -66.9],
  ['https://maps.example/search?api=1&query=10,-66', 10, -66],
  ['https://maps.example/data=!3d10.5!4d-66.9', 10.5, -66.9],
  ['10.1,-66.1 luego 10.2,-66.2', 10.2, -66.2],
])('%s', (text, lat, lng) => {
  expect(parseMapLinkCoords(text)).toEqual({ lat, lng })
})

// A space may follow the comma but not precede it, and a bare number is no text to search.
test.each(['https://maps.example/abc', '10.5 ,-66.9', '', null, 10.5])('%j has none', (text) => {
  expect(parseMapLinkCoords(text)).toBeNull()
})
