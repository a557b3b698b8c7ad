import { expect, test } from 'vitest'
import { formatAmount, formatDate, formatDateTime, formatUsd } from './format'

test('amounts are written as in Venezuela', () => {
  expect(formatAmount('1250')).toBe('1.250,00')
  expect(formatUsd(-12.5)).toBe('-$12,50')
})

test('a plain date stays the day it names', () => {
  expect(formatDate('2026-12-26')).toBe('26/12/2026')
  expect(formatDate('no date')).toBe('')
})

test.each([
  ['2026-12-26T10:42:00', 'Hoy, 10:42'],
  ['2026-12-25T18:05:00', 'Ayer, 18:05'],
  ['2026-12-24T21:30:00', '24/12, 21:30'],
  ['2025-12-24T21:30:00', '24/12/2025, 21:30'],
])('%s is shown as %s', (value, text) => {
  expect(formatDateTime(value, new Date('2026-12-26T12:00:00'))).toBe(text)
})
