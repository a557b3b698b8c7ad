import { expect, test, vi } from 'vitest'
import { readStored, storedKeys, writeStored } from './storage'

test('what the browser does not take holds for the page, and says so', () => {
  const refuse = () => {
    throw new DOMException('', 'QuotaExceededError')
  }
  const area = { getItem: (key: string) => (key === 'token' ? 'old' : null), setItem: refuse }
  vi.stubGlobal('localStorage', { ...area, removeItem: refuse })
  expect(writeStored('token', 'new')).toBe(false)
  expect([readStored('token'), storedKeys('tok')]).toEqual(['new', ['token']])
  writeStored('token', null)
  expect(readStored('token')).toBe('old')
})
