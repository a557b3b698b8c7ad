/*
 * Pins the exact amount that optionText puts after an option's name.
 */
import { expect, test } from 'vitest'
import { optionText } from './optionText'

test('a quarter and half a kilo of the same cheese can be told apart', () => {
  const cheese = (linked_product_qty: string | number, linked_product_unit: string) =>
    optionText({ name: 'Queso', linked_product_id: 'q', linked_product_qty, linked_product_unit })
  // A single unit gets no suffix, but 1 kg keeps its own.
  expect([
    cheese('0,25', 'kg'),
    cheese(500, 'g'),
    cheese(1, 'kg'),
    cheese(1, 'unit'),
    cheese(2, 'unit'),
  ]).toEqual(['Queso (0,25 kg)', 'Queso (500 g)', 'Queso (1 kg)', 'Queso', 'Queso (2 unid)'])
  // Without linked_product_id the quantity is ignored, and the tag is cut.
  expect(optionText({ name: 'Llenar #carta', linked_product_qty: 1 })).toBe('Llenar')
})
