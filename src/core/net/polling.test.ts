/*
 * Drives the shared query client with fake time and a simulated focus, to check when returning to
 * the page repeats a read.
 */
import { focusManager, QueryObserver } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import { appQueryClient } from './queryClient'

test('a page is read again after a hidden night, but not after a few minutes', async () => {
  vi.stubGlobal('document', { visibilityState: 'visible' })
  vi.useFakeTimers()
  const queryFn = vi.fn(async () => 'its prices')
  new QueryObserver(appQueryClient, { queryKey: ['shop'], queryFn }).subscribe(() => undefined)
  // Mounting subscribes the client to `focusManager`; otherwise `setFocused` would cause no read.
  appQueryClient.mount()
  const readsAfter = async (hours: number) => {
    focusManager.setFocused(false)
    await vi.advanceTimersByTimeAsync(hours * 3_600_000)
    focusManager.setFocused(true)
    await vi.advanceTimersByTimeAsync(0)
    return queryFn.mock.calls.length
  }
  // 0.2 h is 12 minutes, within the hour that `isOldRead` allows; 9 h exceeds it.
  expect([await readsAfter(0.2), await readsAfter(9)]).toEqual([1, 2])
})
