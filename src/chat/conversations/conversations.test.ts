/*
 * Checks how news is merged into a list of conversations, and from when a conversation counts as
 * old. Both tests build their records with one helper, which sets the time of the last message and
 * lays other fields over the rest.
 */
import { expect, test } from 'vitest'
import type { WireId } from '@/core/wire'
import type { StoreConversation } from '../records'
import { isOld, mergeConversation } from './conversations'

const about = (id: WireId, hour: number | null, fields = {}): StoreConversation => ({
  id,
  store_id: 1,
  type: 'customer',
  status: 'open',
  last_message_at: hour === null ? null : `2026-12-26T${hour}:00:00Z`,
  ...fields,
})

test('news about a conversation keep its other fields, and the newest comes first', () => {
  const list = [about('a', 12, { customer_name: 'Ana' }), about(2, 11), about('c', null)]
  // The number 2 and the text '2' are one conversation, so three entries remain. A null time sorts
  // as 0, hence last.
  const merged = mergeConversation(list, about('2', 13, { last_message_preview: 'hola' }))
  expect(merged.map(({ id }) => String(id))).toEqual(['2', 'a', 'c'])
  const again = mergeConversation(merged, about('a', 14))
  expect(again[0]).toMatchObject({ id: 'a', customer_name: 'Ana' })
  expect(mergeConversation(again, about('new', 10))).toHaveLength(4)
})

test('a conversation is old after two days of silence, and never without a message', () => {
  const at = (hours: number) => Date.parse('2026-12-26T12:00:00Z') + hours * 3_600_000
  expect(isOld(about('a', 12), at(47))).toBe(false)
  expect(isOld(about('a', 12), at(48))).toBe(true)
  expect(isOld(about('a', null), at(999))).toBe(false)
})
