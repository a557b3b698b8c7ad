/*
 * Pins the edges of the room's texts: where one time unit gives way to the next, draws that are
 * due or have no valid time, and names turned into file names.
 */
import { expect, test } from 'vitest'
import { boardFileName, formatRelativeTime, formatTimeToDraw } from './texts'

const MINUTE = 60_000
const DAY = 1440 * MINUTE
/**
 * Months count from 0, so this is noon on 26 December 2026, local time.
 */
const NOW = new Date(2026, 11, 26, 12).getTime()

test.each([
  [-DAY, 'Hace un momento'],
  [59_000, 'Hace un momento'],
  [2 * MINUTE, 'Hace 2 minutos'],
  [61 * MINUTE, 'Hace 1 hora'],
  [1.25 * DAY, 'Ayer'],
  [6 * DAY, 'Hace 6 días'],
  [13 * DAY, 'Hace 1 semana'],
  [59 * DAY, 'Hace 1 mes'],
  [364 * DAY, 'Hace 12 meses'],
  [365 * DAY, '26/12/2025'],
])('%i ms ago is "%s"', (elapsed, text) => {
  expect(formatRelativeTime(NOW - elapsed, NOW)).toBe(text)
})

// 184 minutes are 3 h 4 min, and the 5900 ms are cut to 5 seconds, not rounded to 6.
test.each([
  [2 * DAY + 184 * MINUTE + 5900, '2d 03:04:05'],
  [59_000, '00:00:59'],
  [-1, '¡En cualquier momento!'],
  [NaN, '¡En cualquier momento!'],
])('a draw in %d ms is "%s" away', (left, text) => {
  expect(formatTimeToDraw(left)).toBe(text)
})

test.each([
  ['¡Gran Rifa 2!', '-gran-rifa-2--tablero.jpg'],
  ['', 'rifa-tablero.jpg'],
])('the board of "%s" is saved as %s', (name, file) => {
  expect(boardFileName(name)).toBe(file)
})
