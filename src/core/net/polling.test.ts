import { focusManager, QueryObserver } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import { HttpFailure } from './failures'
import { untilItComes } from './polling'
import { appQueryClient } from './queryClient'

test('a back end that fails is asked ever more rarely, but soon again once it had answered', async () => {
  let isUp = false
  const queryKey = ['news']
  const read = async () => {
    const queryFn = () => (isUp ? 'news' : Promise.reject(new HttpFailure('GET', '/api/news', 502)))
    await appQueryClient
      .fetchQuery({ queryKey, queryFn, retry: false, staleTime: 0 })
      .catch(() => 0)
    return untilItComes(appQueryClient.getQueryCache().find({ queryKey })!)
  }
  expect([await read(), await read(), await read()]).toEqual([4000, 8000, 12_000])
  isUp = true
  expect(await read()).toBe(false)
  isUp = false
  expect(await read()).toBe(4000)
})

test('a shop that lay in a pocket is read again after a night, and not after a look at the bank', async () => {
  vi.stubGlobal('document', { visibilityState: 'visible' })
  vi.useFakeTimers()
  const queryFn = vi.fn(async () => 'its prices')
  new QueryObserver(appQueryClient, { queryKey: ['shop'], queryFn }).subscribe(() => undefined)
  appQueryClient.mount()
  const readsAfter = async (hours: number) => {
    focusManager.setFocused(false)
    await vi.advanceTimersByTimeAsync(hours * 3_600_000)
    focusManager.setFocused(true)
    await vi.advanceTimersByTimeAsync(0)
    return queryFn.mock.calls.length
  }
  expect([await readsAfter(0.2), await readsAfter(9)]).toEqual([1, 2])
})
