/*
 * Checks when a checkout's request id is reused and when a new one is made. The attempts outlive a
 * single test, so maria's is ended before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { endAttempt, leaveAttempt, markRefused, requestIdFor } from './requestId'

beforeEach(() => {
  vi.useFakeTimers()
  endAttempt('maria')
  // Vitest runs the returned function after each test, which brings the real clock back.
  return () => vi.useRealTimers()
})

test('a refused order keeps its id until the checkout is left', () => {
  const first = requestIdFor('maria', 'bread')
  markRefused('maria')
  expect(requestIdFor('maria', 'bread')).toBe(first)
  // Asking for the id again cleared the first refusal, so without this second one leaving would
  // keep the id.
  markRefused('maria')
  leaveAttempt('maria')
  expect(requestIdFor('maria', 'bread')).not.toBe(first)
})

test('an unanswered order keeps its id, whatever comes later', () => {
  const first = requestIdFor('maria', 'bread')
  leaveAttempt('maria')
  expect(requestIdFor('maria', 'bread')).toBe(first)
  // As when the back end asks for patience: that says nothing about the first time.
  markRefused('maria')
  leaveAttempt('maria')
  expect(requestIdFor('maria', 'bread')).toBe(first)
  endAttempt('maria')
  expect(requestIdFor('maria', 'bread')).not.toBe(first)
})

test('another order gets another id, and so does the same one later', () => {
  const first = requestIdFor('maria', 'bread')
  expect(requestIdFor('luis', 'bread')).not.toBe(first)
  const second = requestIdFor('maria', 'coffee')
  expect(second).not.toBe(first)
  // One millisecond past the lifetime of 3,600,000 ms.
  vi.advanceTimersByTime(3_600_001)
  expect(requestIdFor('maria', 'coffee')).not.toBe(second)
})
