/*
 * Checks which texts yield coordinates and which yield null, one row for each kind. Pairs count
 * alone or inside a link, even one encoded twice (`%252C`). Streets, numbers out of range and a
 * broken escape (`%zz`) give null.
 */
import { expect, test } from 'vitest'
import { extractCoordsFromText } from './typedPlace'

/**
 * One constant serves rows that write `-66.90` and `-66.9`, as both parse to the same number.
 */
const CARACAS = { lat: 10.48, lng: -66.9 }

test.each([
  ['10.48, -66.90', CARACAS],
  ['https://maps.google.com/?q=10.48,-66.90', CARACAS],
  ['https://www.google.com/maps/search/?api=1&query=10.48%2C-66.90', CARACAS],
  ['https://www.google.com/maps/search/?query=10.48%252C-66.90', CARACAS],
  ['Estoy aquí: https://www.google.com/maps/place/Chacao/@10.48,-66.90,17z', CARACAS],
  ['https://www.google.com/maps/place/X/@10.1,-66.1,17z/data=!3m1!8m2!3d10.48!4d-66.9', CARACAS],
  ['https://waze.com/ul?ll=10.48,-66.90&navigate=yes', CARACAS],
  // The searched place counts before the middle of the map.
  ['https://www.google.com/maps/@10.1,-66.1,15z?q=10.48,-66.90', CARACAS],
  ['Calle 5, 10', null],
  ['https://www.google.com/maps/search/?api=1&query=Calle%205,%2010', null],
  ['https://www.google.com/maps/place/Calle+5,10', null],
  ['95.2, 10', null],
  ['10.48, -196.9', null],
  ['https://maps.app.goo.gl/%zz', null],
  ['', null],
])('%j lies at %j', (text, place) => {
  expect(extractCoordsFromText(text)).toEqual(place)
})
