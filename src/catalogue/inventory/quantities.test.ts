/*
 * Checks that a dot is read by the unit beside it, while a comma begins decimals in each unit.
 */
import { expect, test } from 'vitest'
import { quantityIn, typedQuantity } from './quantities'

test.each<[typed: string, kg: string, g: string]>([
  ['1.250', '1.250', '1250'],
  ['12,500', '12.500', '12.500'],
  ['1.000', '1.000', '1000'],
  ['0.125', '0.125', '0.125'],
  ['12.5', '12.5', '12.5'],
  ['1.250,5', '1250.5', '1250.5'],
])('%j are %s kg, L, but %s g, pieces or packages', (typed, kg, g) => {
  expect(['kg', 'L'].map((unit) => quantityIn(typed, unit))).toEqual([kg, kg])
  expect(['g', 'unit', 'paquete'].map((unit) => quantityIn(typed, unit))).toEqual([g, g, g])
})

test('a stored quantity is the same in every unit', () => {
  // `typedQuantity` gives "2,125" with a comma. With a dot, pieces would be expected to read it as
  // thousands, like "1.250" above.
  expect(quantityIn(typedQuantity('2.125'), 'unit')).toBe('2.125')
})
