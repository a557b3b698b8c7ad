import { expect, test } from 'vitest'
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
