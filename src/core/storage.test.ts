/*
 * Checks the fallback to page memory against a stubbed `localStorage` whose writes and removals
 * both throw.
 */
import { expect, test, vi } from 'vitest'
import { readStored, storedKeys, writeStored } from './storage'

test('a value that the browser refuses lasts as long as the page, and `writeStored` says so', () => {
  const refuse = () => {
    throw new DOMException('', 'QuotaExceededError')
  }
  const area = { getItem: (key: string) => (key === 'token' ? 'old' : null), setItem: refuse }
  vi.stubGlobal('localStorage', { ...area, removeItem: refuse })
  expect(writeStored('token', 'new')).toBe(false)
  expect([readStored('token'), storedKeys('tok')]).toEqual(['new', ['token']])
  writeStored('token', null)
  // The refused removal still dropped the kept 'new', so the browser's 'old' shows again.
  expect(readStored('token')).toBe('old')
})
