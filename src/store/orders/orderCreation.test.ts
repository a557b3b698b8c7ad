import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import { currentToasts } from '@/ui/overlays/toast'
import { afterOrder } from './orderCreation'

test('a step that a dead line has cut off is taken once it is back, and whoever read that it failed hears so', async () => {
  vi.useFakeTimers()
  let isUp = false
  const step = vi.fn(() => (isUp ? Promise.resolve() : Promise.reject(new HttpFailure('POST', ''))))
  const told = { order: { invoice_number: 12 }, failure: 'Sin transporte', late: 'Ya se pidió' }
  void afterOrder(step, told)
  await vi.advanceTimersByTimeAsync(20_000)
  const texts = () => currentToasts().map(({ text }) => text)
  expect(texts()).toEqual([expect.stringContaining('Sin transporte')])
  isUp = true
  await vi.advanceTimersByTimeAsync(10_000)
  expect(texts()).toContain('Ya se pidió: #12')
  const { length } = step.mock.calls
  await vi.advanceTimersByTimeAsync(600_000)
  expect(step).toHaveBeenCalledTimes(length)
})
