/*
 * Checks that the ways of typing one phone number all end in the same international form, while
 * foreign numbers keep their country code and shorter digit strings stay unchanged.
 */
import { expect, test } from 'vitest'
import { normalizeVenezuelanPhone } from './phones'

test.each([
  ['584125550102', '+584125550102'],
  ['(0412) 555-01.02', '+584125550102'],
  ['4125550102', '+584125550102'],
  ['+58 4125550102', '+584125550102'],
  ['+58 0412-5550102', '+584125550102'],
  ['\u202A+58 412\u20115550102\u202C', '+584125550102'],
  ['0058 412 5550102', '+584125550102'],
  ['0034 612 345 678', '+34612345678'],
  ['18456321', '18456321'],
  [null, ''],
])('the phone %s is kept as %s', (typed, kept) => {
  expect(normalizeVenezuelanPhone(typed)).toBe(kept)
})
