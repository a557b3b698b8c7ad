/*
 * Checks that `loadCode` recovers without reloading the page when the connection returns only
 * after its second attempt.
 */
import { expect, test, vi } from 'vitest'
import { loadCode } from './loadCode'

test('code that failed to load twice needs no reload once the connection is back', async () => {
  const reload = vi.fn()
  let isBack = false
  vi.stubGlobal('navigator', { onLine: true })
  vi.stubGlobal('document', { querySelector: () => null })
  vi.stubGlobal('sessionStorage', { getItem: () => null, setItem: () => undefined })
  vi.stubGlobal('window', { location: { reload } })
  // The stubbed probe of the site restores the connection, so the third call of `load` succeeds.
  vi.stubGlobal('fetch', async () => (isBack = true))
  const load = async () => {
    if (!isBack) throw new TypeError('Failed to fetch')
    return 'code'
  }
  expect(await loadCode(load)).toBe('code')
  expect(reload).not.toHaveBeenCalled()
})
