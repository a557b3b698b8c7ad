/*
 * Runs `orSentAgain` against scripted answers, to pin down that only a lost answer leads to a
 * second sending, and only within the time limit.
 */
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import { orSentAgain } from './orFoundInPlace'

test.each([
  ['a lost answer', 'PATCH', [undefined, 'done'], 'done'],
  ['a row that was deleted the first time', 'DELETE', [undefined, 404], undefined],
  ['a row that somebody else has deleted', 'PATCH', [undefined, 404], 404],
  ['a refusal', 'PATCH', [409, 'done'], 409],
  ['a line that is down', 'PATCH', [undefined, 503, 'done'], 503],
] as const)('%s', async (_, method, answers, outcome) => {
  const left = [...answers]
  const send = vi.fn(async () => {
    // Text is a success; a number, or undefined for a lost answer, becomes the failure's status.
    const answer = left.shift()
    if (typeof answer === 'string') return answer
    throw new HttpFailure(method, '/row', answer)
  })
  const ended = orSentAgain(send).catch((error: HttpFailure) => error.status)
  expect(await ended).toBe(outcome)
})

test('a change is not sent again hours later, when others may have changed the same', async () => {
  vi.useFakeTimers()
  const send = vi.fn(async () => {
    // Three hours pass during the first sending, beyond the two minutes that `orSentAgain` allows,
    // so it rethrows the failure.
    vi.advanceTimersByTime(3 * 3_600_000)
    throw new HttpFailure('PATCH', '/offer')
  })
  await expect(orSentAgain(send)).rejects.toThrow()
  expect(send).toHaveBeenCalledOnce()
})
