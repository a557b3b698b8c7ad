/*
 * Pins how `slugify` treats spaces, accents, edge dashes, names without usable letters and missing
 * input.
 */
import { expect, test } from 'vitest'
import { slugify } from './slugify'

test.each([
  ['Feria 2025', 'feria-2025'],
  ['Centro Comercial Líder!', 'centro-comercial-l-der'],
  ['Ñandú Café', 'and-caf'],
  ['  ¡¡!!  ', ''],
  [undefined, ''],
])('%s: %s', (name, slug) => {
  expect(slugify(name)).toBe(slug)
})
