/*
 * Feeds timed key presses to codeReader and checks when an Enter completes a scanned code. Speed
 * alone does not decide it: a short number, a word and a corrected code give null even when typed
 * fast.
 */
import { expect, test } from 'vitest'
import { codeReader } from './watchScans'

const EAN = '7591306117706'
const NAMED: Record<string, string> = {
  '⏎': 'Enter',
  '⇧': 'Shift',
  '⌫': 'Backspace',
  '?': 'Unidentified',
}

/** Keys in a row, and how long each came after the one before it. */
type Typed = [keys: string, afterMs: number]

// In the row with a typed amount, the 7 that comes after 300 ms is already the first digit of the
// code; the other twelve follow 8 ms apart.
test.each<[who: string, typed: Typed[], code: string | null]>([
  ['a scanner', [[`${EAN}⏎`, 8]], EAN],
  [
    'a wireless scanner, in fits',
    [
      ['759130', 5],
      ['6', 45],
      ['117706', 5],
      ['⏎', 45],
    ],
    EAN,
  ],
  ['a scanner that presses Shift', [['⇧A⇧B-01⏎', 8]], 'AB-01'],
  [
    'a scanner behind a typed amount',
    [
      ['20', 90],
      ['7', 300],
      [`${EAN.slice(1)}⏎`, 8],
    ],
    EAN,
  ],
  ['one code after another', [[`${EAN}⏎1001⏎`, 8]], '1001'],
  ['a fast typist', [['500000⏎', 60]], null],
  ['a hand that rolls over a keypad', [['123⏎', 20]], null],
  [
    'an Enter that comes by itself',
    [
      [EAN, 8],
      ['⏎', 200],
    ],
    null,
  ],
  ['a word', [['quesillo⏎', 8]], null],
  ['a code that a person corrects', [['7591⌫2⏎', 20]], null],
  ['a phone’s keyboard', [['????????⏎', 8]], null],
])('%s', (_, typed, code) => {
  const read = codeReader()
  let timeStamp = 0
  let last
  for (const [keys, afterMs] of typed) {
    for (const key of keys.split('')) {
      timeStamp += afterMs
      // Only the result of the last key counts, so two codes in a row must give the second.
      last = read({ key: NAMED[key] ?? key, timeStamp, repeat: false }).code
    }
  }
  expect(last).toBe(code)
})

test('a key that is held', () => {
  const read = codeReader()
  for (let timeStamp = 0; timeStamp < 300; timeStamp += 30) {
    // Every press after the first is marked as a repeat.
    read({ key: '1', timeStamp, repeat: timeStamp > 0 })
  }
  expect(read({ key: 'Enter', timeStamp: 310, repeat: false }).code).toBeNull()
})
