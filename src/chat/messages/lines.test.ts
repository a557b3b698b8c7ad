/*
 * Checks that a chat line is recognized when it arrives again, and that a history is read from
 * both of its shapes. Each row of the table gives two lines and how many are held after both.
 */
import { describe, expect, test } from 'vitest'
import { addLine, historyLines } from './lines'

const said = (fields: object) => ({ message: 'hola', ...fields })

describe('a line that arrives twice is shown once', () => {
  // Where both ids are null, the keys are 'global:t' and 'global:hola', because the words stand in
  // for a missing time.
  test.each([
    ['by id, as text or number', { id: 7 }, { id: '7' }, 1],
    ['by message_id', { message_id: 'a' }, { message_id: 'a', userId: 1 }, 1],
    [
      'not for want of an id',
      { id: null, message_id: null, timestamp: 't' },
      { message_id: null },
      2,
    ],
    ['by author and time', { userId: 1, timestamp: 't' }, { user_id: '1', created_at: 't' }, 1],
    [
      'not when somebody else says it',
      { userId: 1, timestamp: 't' },
      { userId: 2, timestamp: 't' },
      2,
    ],
    [
      'not when it is said again later',
      { userId: 1, timestamp: 't' },
      { userId: 1, timestamp: 'u' },
      2,
    ],
  ])('%s', (_, first, second, count) => {
    const lines = addLine([said(first)], said(second))
    expect(lines).toHaveLength(count)
  })
})

test('a history comes as a list or inside a record, and anything else is an empty one', () => {
  const lines = [said({ id: 1 }), said({ id: 2 })]
  expect(historyLines(lines)).toEqual(lines)
  // The last line repeats id 1, so two remain.
  expect(historyLines({ messages: [...lines, said({ id: 1 })] })).toEqual(lines)
  for (const odd of [null, undefined, 'x', { messages: 'x' }]) expect(historyLines(odd)).toEqual([])
})
