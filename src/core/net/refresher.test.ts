/*
 * Runs a refresher on a fake clock and checks at which millisecond after the first event each read
 * begins.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createRefresher } from './refresher'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function readsAfter(events: number, apartMs: number, readMs = 0) {
  const start = Date.now()
  const reads: number[] = []
  const refresher = createRefresher(() => {
    reads.push(Date.now() - start)
    return new Promise((done) => setTimeout(done, readMs))
  })
  for (let event = 0; event < events; event++) {
    refresher.soon()
    await vi.advanceTimersByTimeAsync(apartMs)
  }
  // Lets the last quiet wait and reads still under way finish, so that late reads count too.
  await vi.runAllTimersAsync()
  return reads
}

test('a burst of events leads to one read, an unbroken stream to one every two seconds', async () => {
  expect(await readsAfter(10, 20)).toEqual([480])
  // Events end at 4900: two reads fall on the 2000 ms limit, the last 300 ms after the final
  // event.
  expect(await readsAfter(50, 100)).toEqual([2000, 4000, 5200])
})

test('after a slow read, one more covers all events meanwhile', async () => {
  expect(await readsAfter(4, 500, 3000)).toEqual([300, 3300])
})
