/*
 * Lets two observed queries read before and after a change, with fake time, and counts their
 * reads. One keeps giving its old answer for a while, the other shows the change at once.
 */
import { QueryObserver } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import { ALL_KNOW_MS, appQueryClient, readAgain, readTwice, sharedKey } from './queryClient'

test('what reads as before a change is read once more, and nothing else', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('document', { visibilityState: 'visible' })
  vi.stubGlobal('window', {})
  const [BALANCE, HISTORY] = [sharedKey('balance'), sharedKey('history')]
  /** One server hears of the transfer late. */
  const balance = vi
    .fn(async () => 50)
    .mockResolvedValueOnce(100)
    .mockResolvedValueOnce(100)
  const history = vi.fn(async () => ['transfer']).mockResolvedValueOnce([])
  const leave = [
    new QueryObserver(appQueryClient, { queryKey: BALANCE, queryFn: balance }),
    new QueryObserver(appQueryClient, { queryKey: HISTORY, queryFn: history }),
  ].map((observer) => observer.subscribe(() => undefined))
  // Lets both first reads finish, giving 100 and an empty list, so that later answers have
  // something to be compared with.
  await vi.advanceTimersByTimeAsync(0)
  readTwice([BALANCE, HISTORY])
  readAgain([BALANCE, HISTORY])
  await vi.advanceTimersByTimeAsync(ALL_KNOW_MS)
  expect(appQueryClient.getQueryData(BALANCE)).toBe(50)
  // The balance reads 100, 100, 50: three calls. The history differs at its second read, so it
  // gets no third.
  expect([balance, history].map(({ mock }) => mock.calls.length)).toEqual([3, 2])
  for (const stop of leave) stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
