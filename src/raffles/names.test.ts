/*
 * Pins down how a full name is shortened and when a written name counts as the account's, with
 * accents, stray spaces, single names and initials.
 */
import { expect, test } from 'vitest'
import { isNamed, shortName } from './names'

test.each([
  ['María Pérez', 'María P.'],
  ['  María Isabel Pérez Gómez ', 'María P.'],
  ['Ángel', 'Ángel'],
])('"%s" is shown as "%s"', (name, short) => {
  expect(shortName(name)).toBe(short)
})

// "Luisa" doesn't fit "Luis", since only a word of one letter matches by its first letter. A
// missing name has no word that could disagree, so it fits.
test.each([
  ['María Pérez', 'maria isabel perez', true],
  ['María Pérez', 'María P.', true],
  ['María', 'María Pérez', true],
  ['María Pérez', undefined, true],
  ['Luis Gil', 'Luisa Gil', false],
  ['Luis Gil', 'Luisa G.', false],
  ['María Pérez', 'María Gómez', false],
])('whether the account of %s and a number of %s are one person: %s', (account, written, is) => {
  expect(isNamed({ display_name: account }, written)).toBe(is)
})
