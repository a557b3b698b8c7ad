/*
 * Pins that goodsKey drops null options and sorts the others as text, which puts 12 before 3.
 */
import { expect, test } from 'vitest'
import { goodsKey } from './goodsKey'

test('the order of choosing options makes no difference', () => {
  const sauce = { group_name: 'Salsa', name: 'Extra' }
  expect(goodsKey({ id: 7, modifiers: [{ id: 3 }, sauce, null, { id: 12 }] })).toBe(
    '7-12|3|Salsa:Extra',
  )
  expect(goodsKey({ id: '7', modifiers: {} })).toBe('7-none')
})
