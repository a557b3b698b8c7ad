/*
 * Runs the queue against a fake host on a fake clock and compares what was sent, and at which
 * millisecond. The first move is sent at once, within the call of `move`, so the moves that follow
 * it in a test meet a request that is already on its way.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import type { OrderStatus } from '@/store/orders/orderRecords'
import { KitchenStatusQueue } from './KitchenStatusQueue'

// The fake clock also drives `Date.now()`, which the queue uses for its spacing, so the times
// below are exact.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const refusal = (status: number, retryAfter?: unknown) =>
  new HttpFailure('POST', '/status', status, { retryAfter })

/** A queue whose first calls fail with these. `sent` lists the calls as "<ms> <order> <status>". */
function kitchen(...failures: HttpFailure[]) {
  const start = Date.now()
  const sent: string[] = []
  const told = {
    onMoved: vi.fn(),
    onRateLimited: vi.fn(),
    onFailure: vi.fn(),
    onWaiting: vi.fn(),
    onDrained: vi.fn(),
  }
  const queue = new KitchenStatusQueue({
    ...told,
    async send({ orderId, status }) {
      // Noted before the failure is thrown, so refused attempts are listed too.
      sent.push(`${Date.now() - start} ${orderId} ${status}`)
      // Each call uses up one failure; once they run out, sends succeed.
      const failure = failures.shift()
      if (failure) throw failure
    },
  })
  const move = (orderId: string, status: OrderStatus) =>
    queue.enqueue({ orderId, status, from: 'pending' })
  return { sent, move, ...told }
}

test('repeats are dropped, waiting moves of an order merge, and sends keep their distance', async () => {
  const { sent, move, onDrained, onWaiting } = kitchen()
  move('a', 'preparing')
  move('a', 'preparing')
  move('b', 'preparing')
  move('a', 'ready')
  move('b', 'ready')
  await vi.runAllTimersAsync()
  // The second move of b rewrites the request that waits, which keeps its place ahead of the later
  // one of a.
  expect(sent).toEqual(['0 a preparing', '450 b ready', '900 a ready'])
  expect(onDrained).toHaveBeenCalledOnce()
  expect(onWaiting).toHaveBeenLastCalledWith([])
})

// A number in text counts as well. Less than one second, or no number, falls back to 2 seconds.
test.each([
  [5, 5000],
  ['3', 3000],
  [0, 2000],
  [undefined, 2000],
])('a rate limit of %s is waited out before anything behind it', async (retryAfter, ms) => {
  const { sent, move, onRateLimited } = kitchen(refusal(429, retryAfter))
  move('a', 'preparing')
  move('b', 'ready')
  await vi.runAllTimersAsync()
  expect(sent).toEqual(['0 a preparing', `${ms} a preparing`, `${ms + 450} b ready`])
  expect(onRateLimited).toHaveBeenCalledExactlyOnceWith(ms / 1000)
})

test('an order that is dropped too far and carried back ends where it was moved last', async () => {
  const { sent, move } = kitchen()
  move('a', 'preparing')
  move('a', 'ready')
  // This rewrites the waiting "ready". Only a repeat with nothing waiting is dropped, so
  // "preparing" is sent twice.
  move('a', 'preparing')
  await vi.runAllTimersAsync()
  expect(sent.at(-1)).toContain('preparing')
})

test('an order ends where it was moved last, also during a rate limit', async () => {
  const { sent, move } = kitchen(refusal(429))
  move('a', 'preparing')
  move('a', 'ready')
  await vi.advanceTimersByTimeAsync(1000)
  // By now the refused "preparing" stands in front of "ready". The last one must change, or
  // "ready" would be sent after "confirmed".
  move('a', 'confirmed')
  await vi.runAllTimersAsync()
  expect(sent.at(-1)).toBe('2450 a confirmed')
})

test('a refused move is told and dropped, and the next one goes on', async () => {
  const { move, onFailure, onMoved } = kitchen(refusal(409))
  move('a', 'ready')
  move('b', 'ready')
  await vi.runAllTimersAsync()
  expect(onFailure).toHaveBeenCalledOnce()
  expect(onMoved).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ orderId: 'b', status: 'ready' }),
  )
})
