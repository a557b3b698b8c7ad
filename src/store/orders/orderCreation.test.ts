/*
 * Checks with fake timers that a failed step after an order goes on in the background, and stops
 * once it succeeds.
 */
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import { currentToasts } from '@/ui/overlays/toast'
import { afterOrder } from './orderCreation'

test.each([
  ['a dead line', undefined, 12],
  ['too many calls', 429, 13],
])(
  'a step that failed for %s is tried again later, and its success is told',
  async (_, status, invoice_number) => {
    vi.useFakeTimers()
    let isUp = false
    const failure = new HttpFailure('POST', '', status)
    const step = vi.fn(() => (isUp ? Promise.resolve() : Promise.reject(failure)))
    const told = { order: { invoice_number }, failure: 'Sin transporte', late: 'Ya se pidió' }
    void afterOrder(step, told)
    // The tries at 0, 2 and 4 seconds fail and the failure is shown; a late one fails at 14.
    await vi.advanceTimersByTimeAsync(20_000)
    const texts = () => currentToasts().map(({ text }) => text)
    expect(texts().at(-1)).toContain('Sin transporte')
    isUp = true
    // The next late try, at 24 seconds, finds the line up.
    await vi.advanceTimersByTimeAsync(10_000)
    expect(texts()).toContain(`Ya se pidió: #${invoice_number}`)
    const { length } = step.mock.calls
    // Ten minutes outlast all 30 late tries, so a loop that went on after its success would show
    // here.
    await vi.advanceTimersByTimeAsync(600_000)
    expect(step).toHaveBeenCalledTimes(length)
  },
)
