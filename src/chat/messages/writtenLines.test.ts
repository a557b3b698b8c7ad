/*
 * Checks which written lines go on waiting once the chat's lines have been compared with them. A
 * written line stops waiting when its copy comes back, and the cases differ in author, time, place
 * and number of copies.
 */
import { expect, test } from 'vitest'
import { withoutArrived, type WrittenLine } from './writtenLines'

const NOW = '2026-12-26T12:00:00Z'
const written = (message: string, after?: string): WrittenLine => ({
  id: `w-${message}`,
  message,
  writtenAt: NOW,
  after,
})
const line = (id: string, message: string, fields = {}) => ({
  id,
  message,
  userId: 'maria',
  timestamp: NOW,
  ...fields,
})

test.each([
  ['its own copy', [line('1', 'ok')], 0],
  ['a copy without an author', [line('1', 'ok', { userId: undefined })], 0],
  ['what somebody else says', [line('1', 'ok', { userId: 'luis' })], 1],
  ["the assistant's echo", [line('1', 'ok', { isBot: true })], 1],
  ['the same words of yesterday', [line('1', 'ok', { timestamp: '2026-12-25T12:00:00Z' })], 1],
  ['the same words right before it', [line('0', 'ok'), line('1', 'otra')], 1],
])('a written line and %s', (_, lines, left) => {
  // The written line comes after line '0'. In the last row only 'otra' follows that, so it still
  // waits.
  expect(withoutArrived([written('ok', '0')], lines, 'maria')).toHaveLength(left)
})

test('a line that was written twice waits for two copies', () => {
  const twice = [written('ok', '0'), written('ok', '0')]
  const [left, ...none] = withoutArrived(twice, [line('0', 'hola'), line('1', 'ok')], 'maria')
  expect(none).toEqual([])
  // Once the first one has arrived, its copy no longer counts for the second.
  const again = [left!]
  // The very same array is expected: useOutbox sets its state during rendering whenever it gets
  // another one.
  expect(withoutArrived(again, [line('0', 'hola'), line('1', 'ok')], 'maria')).toBe(again)
  expect(withoutArrived(again, [line('1', 'ok'), line('2', 'ok')], 'maria')).toEqual([])
})
