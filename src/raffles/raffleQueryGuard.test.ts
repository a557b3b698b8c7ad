/*
 * Runs the guard on a real query client, with raffle reads begun before, during and after it and
 * one unrelated read that must survive.
 */
import { QueryClient, QueryObserver } from '@tanstack/react-query'
import { expect, test } from 'vitest'
import { keepRafflesOut } from './raffleQueryGuard'

/** A read that only ends when it is cancelled. */
const endless = (queryKey: string[]) => {
  // Stays undefined until the read begins, so a query that never ran doesn't count as cancelled.
  let signal: AbortSignal | undefined
  const queryFn = (context: { signal: AbortSignal }) => {
    signal = context.signal
    return new Promise(() => undefined)
  }
  return { queryKey, queryFn, isCancelled: () => signal?.aborted }
}

test('raffles neither stay in the cache nor keep loading until the guard is removed', async () => {
  const client = new QueryClient()
  const keys = () =>
    client
      .getQueryCache()
      .getAll()
      .map((query) => query.queryKey)
  // Subscribing an observer is what starts the read.
  const watch = (query: ReturnType<typeof endless>) =>
    new QueryObserver(client, query).subscribe(() => undefined)

  const [before, during, after, other] = [
    endless(['raffles', 'list']),
    endless(['raffles', 'room']),
    endless(['raffles', 'mine']),
    endless(['store', 'cafe']),
  ]
  watch(other)
  watch(before)
  const stop = keepRafflesOut(client)
  watch(during)
  // The guard cancels in a microtask, and a timer fires only after those have run.
  await new Promise((resolve) => setTimeout(resolve))
  expect(keys()).toEqual([['store', 'cafe']])
  expect([before, during, other].map((query) => query.isCancelled())).toEqual([true, true, false])

  stop()
  watch(after)
  // The removed guard no longer hears the cache, so the new raffle query stays beside the other
  // one.
  expect(keys()).toEqual([
    ['store', 'cafe'],
    ['raffles', 'mine'],
  ])
  expect(after.isCancelled()).toBe(false)
  client.clear()
})
