/*
 * Versions compare part by part as numbers, a missing part counts as zero, and an unreadable
 * version is never older.
 */
import { expect, test } from 'vitest'
import { isOlderVersion } from './versions'

test.each([
  ['1.9.0', '1.10.0', true],
  ['1.4', '1.4.1', true],
  ['1.4.0', '1.4', false],
  ['2.0', '1.99.99', false],
  ['beta', '1.0', false],
  ['1.0', '', false],
])('%s is older than %s: %s', (version, than, isOlder) => {
  expect(isOlderVersion(version, than)).toBe(isOlder)
})
