/*
 * Checks the music helpers' edge cases, and the calculator's conversion at a fixed rate.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { convertAtRate } from '@/core/money/convertAtRate'
import { readSavedMusic } from './preferences'
import { timeText, tracksFromFiles, wrapIndex } from './tracks'

// −1 % 5 is −1 in JavaScript; adding 5 before the second remainder gives 4.
test.each([
  [7, 2],
  [-1, 4],
  [5, 0],
])('place %i of five tracks is %i', (wanted, index) => {
  expect(wrapIndex(wanted, 5)).toBe(index)
})

test.each([
  [0, '0:00'],
  [125.7, '2:05'],
  [-3, '0:00'],
])('%d seconds read %s', (seconds, text) => {
  expect(timeText(seconds)).toBe(text)
})

// Numbering follows the filter: with the image gone, the nameless file is second, hence "track-2".
// Only the last extension is cut.
test('only the songs of a folder are kept', () => {
  const file = (name: string, type: string) => new File([''], name, { type })
  const tracks = tracksFromFiles([
    file('portada.jpg', 'image/jpeg'),
    file('Moliendo café.v2.mp3', 'AUDIO/mpeg'),
    file('', 'audio/ogg'),
  ])
  expect(tracks.map(({ title }) => title)).toEqual(['Moliendo café.v2', 'track-2'])
})

// 1000 / 36.5 is 27.397…, rounded to 27,40. Empty and negative amounts count as zero.
test.each([
  ['multiply', '10', '365,00 Bs'],
  ['divide', '1000', '27,40 USD'],
  ['multiply', '', '0,00 Bs'],
  ['divide', '-5', '0,00 USD'],
] as const)('%s %j at 36,5 gives %s', (mode, typed, result) => {
  expect(convertAtRate(mode, typed, 36.5)).toBe(result)
})

// Otherwise the stubbed storage would leak into later tests.
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['{"idx":7,"time":3.5,"volume":"0.5"}', { idx: 7, time: 3.5, volume: 0.5 }],
  ['{"idx":"7","volume":3}', { idx: 0, time: 0, volume: 1 }],
  ['alto', { idx: 0, time: 0, volume: 0.8 }],
  [null, { idx: 0, time: 0, volume: 0.8 }],
])('what was saved as %j is read as %j', (stored, saved) => {
  vi.stubGlobal('localStorage', { getItem: () => stored })
  expect(readSavedMusic()).toEqual(saved)
})
