/*
 * Pins down how a typed address joins a map link, and which warnings an address and phone lead to.
 */
import { expect, test } from 'vitest'
import { missingAtTheDoor, withMapLink } from './deliveryPlace'

const LINK = 'https://www.google.com/maps/search/?api=1&query=10.4965%2C-66.8489'
const POINT = 'El transportista solo ve un punto en el mapa. Añade edificio y piso.'
const PHONE =
  'Escribe en la dirección quién recibe y su teléfono, para que el transportista pueda llamar.'

// A bare coordinate pair such as 10.48, -66.9 gives way to the new link, just as an older link
// does.
test.each([
  ['', LINK],
  ['Calle 5, piso 3', `Calle 5, piso 3\n${LINK}`],
  ['Calle 5\nhttps://maps.app.goo.gl/x1\npiso 3', `Calle 5\npiso 3\n${LINK}`],
  ['10.48, -66.9', LINK],
])('%j found by the device reads %j', (typed, place) => {
  expect(withMapLink(typed, LINK)).toBe(place)
})

// Null and '' differ: null needs ten digits in a row among the words, while an empty phone passes
// because it isn't foreign.
test.each([
  [LINK, null, [POINT, PHONE]],
  [LINK, '+584145551234', [POINT]],
  [`Calle 5, 10, piso 3\n${LINK}`, null, [PHONE]],
  ['Calle 5, piso 3', '+34 612 34 56 78', [PHONE]],
  ['Calle 5, piso 3', '', []],
  ['Calle 5, piso 3. Recibe Ana, (0414) 555-12 34', null, []],
])('at %j, from the phone %j, a driver misses %j', (address, phone, missing) => {
  expect(missingAtTheDoor(address, phone)).toEqual(missing)
})
