/*
 * Tests that one person is found by name, phone or document, however it is typed.
 */
import { expect, test } from 'vitest'
import { searchPeople } from './searchPeople.ts'

const MARIA = { texts: ['maria', 'María Pérez', 'V-12345678', '+584145550100'] }
const search = searchPeople(({ texts }: typeof MARIA) => texts)

test.each([
  '@maria',
  'perez maria',
  'v12345678',
  'V-12.345.678',
  '12.345',
  '0414-555 01 00',
  '+58 414 5550100',
  '414555',
])('"%s" finds María Pérez', (typed) => {
  expect(search(typed)(MARIA)).toBe(true)
  // A 9 too many must spoil the match.
  expect(search(`${typed}9`)(MARIA)).toBe(false)
})
