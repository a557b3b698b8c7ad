/*
 * Checks the forms in which amounts, dates, invoice numbers and mixed fields are shown, with those
 * for missing or unreadable values.
 */
import { expect, test } from 'vitest'
import {
  displayText,
  formatAmount,
  formatDate,
  formatDateTime,
  formatInvoiceNumber,
  formatUsd,
} from './format'

test('amounts are written as in Venezuela', () => {
  expect(formatAmount('1250')).toBe('1.250,00')
  expect(formatUsd(-12.5)).toBe('-$12,50')
})

// Read as midnight UTC, this day would be shown as the 25th in Venezuela.
test('a date without a time stays on its day', () => {
  expect(formatDate('2026-12-26')).toBe('26/12/2026')
  expect(formatDate('no date')).toBe('')
})

test.each([
  ['2026-12-26T10:42:00', 'Hoy, 10:42'],
  ['2026-12-25T18:05:00', 'Ayer, 18:05'],
  ['2026-12-24T21:30:00', '24/12, 21:30'],
  ['2025-12-24T21:30:00', '24/12/2025, 21:30'],
])('%s is shown as %s', (value, text) => {
  // The moment is fixed, and days are counted between midnights: 18:05 is under 18 hours before
  // this noon, yet "Ayer".
  expect(formatDateTime(value, new Date('2026-12-26T12:00:00'))).toBe(text)
})

test.each([
  [12, '0000012'],
  ['12abc', '0000012'],
  [98_765_432, '98765432'],
  ['A-12', 'A-12'],
  [null, '-'],
  [undefined, '-'],
])('invoice %j', (value, text) => {
  expect(formatInvoiceNumber(value)).toBe(text)
})

// The first filled field wins, in the order address, label, name, coords; an empty address is
// passed over.
test.each([
  [null, ''],
  ['Caracas', 'Caracas'],
  [0, '0'],
  [false, 'false'],
  [{ address: 'Av. Bolívar', label: 'Casa' }, 'Av. Bolívar'],
  [{ address: '', label: 'Casa', name: 'Mi casa' }, 'Casa'],
  [{ name: 'La Espiga' }, 'La Espiga'],
  [{ coords: { lat: 10.5, lng: -66.9 } }, '10.5, -66.9'],
  [{ lat: 10 }, '{"lat":10}'],
])('the text of %j', (value, text) => {
  expect(displayText(value)).toBe(text)
})
