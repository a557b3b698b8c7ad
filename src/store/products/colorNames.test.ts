/*
 * Pins how colours are read from product texts: from a closing tag, from anywhere in an option's
 * name, and as a yes or no.
 */
import { expect, test } from 'vitest'
import { isColorName, parseColorTag, parseModifierColorFromName } from './colorNames'

// Only three or six hex digits count, so "#12" stays in the label; "#constructor" must not match a
// property inherited by every object.
test.each([
  ['Camisa #rojo', 'Camisa', '#ef4444'],
  ['  Camisa   manga larga #ROJO ', 'Camisa manga larga', '#ef4444'],
  ['#rojo', 'Rojo', '#ef4444'],
  ['Camisa #FFF', 'Camisa', '#fff'],
  ['#ff00aa', '#ff00aa', '#ff00aa'],
  ['Camisa #marron', 'Camisa #marron', null],
  ['Camisa #12', 'Camisa #12', null],
  ['Camisa #constructor', 'Camisa #constructor', null],
  ['Camisa rojo', 'Camisa rojo', null],
  ['#rojo Camisa', '#rojo Camisa', null],
  ['  ', '', null],
  [12, '', null],
])('the tag of %j', (text, label, color) => {
  expect(parseColorTag(text)).toEqual({ label, color })
})

// A hex code wins over a colour word, otherwise the first colour word does; "#F00F" has four
// digits and gives nothing.
test.each([
  [' Camisa Rojo ', 'Camisa Rojo', '#ef4444'],
  ['Verde o azul', 'Verde o azul', '#22c55e'],
  ['Azul #FF00AA', 'Azul #FF00AA', '#ff00aa'],
  ['Gorra #F00, talla M', 'Gorra #F00, talla M', '#f00'],
  ['Gorra #F00F', 'Gorra #F00F', null],
  ['Azulón', 'Azulón', null],
  ['Camisa roja', 'Camisa roja', null],
  [null, '', null],
])('the colour in %j', (name, label, color) => {
  expect(parseModifierColorFromName(name)).toEqual({ label, color })
})

test.each([
  ['Rojo', true],
  ['Camisa #rojo', true],
  ['Gorra #F00, talla M', true],
  ['Queso amarillo', false],
  ['Carta #constancia', false],
  [null, false],
])('%j is a colour: %j', (name, isColor) => {
  expect(isColorName(name)).toBe(isColor)
})
