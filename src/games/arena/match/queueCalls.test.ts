/*
 * Checks the order in which queue calls are sent, with fake timers and a replaced http.post that
 * notes the last part of each path.
 */
import { expect, test, vi } from 'vitest'
import { http } from '@/core/net/http'
import { joinQueue, leaveQueue, leaveRoom } from './queueCalls'

test('a join waits for the leave before it, but not longer than some seconds', async () => {
  vi.useFakeTimers()
  const sent: string[] = []
  let answerLast = () => {}
  vi.spyOn(http, 'post').mockImplementation((path) => {
    sent.push(path.split('/').at(-1)!)
    // Stays open until answerLast is called, which answers only the newest request.
    return new Promise<any>((resolve) => (answerLast = () => resolve({ success: true })))
  })
  void leaveQueue()
  void joinQueue('1v1')
  await vi.advanceTimersByTimeAsync(1000)
  expect(sent).toEqual(['leave'])
  answerLast()
  await vi.advanceTimersByTimeAsync(0)
  expect(sent).toEqual(['leave', 'join'])
  answerLast()

  // Without an answer.
  const leaving = leaveRoom('482913')
  void joinQueue('3v3')
  await vi.advanceTimersByTimeAsync(6000)
  expect(sent).toEqual(['leave', 'join', 'leave', 'join'])
  // Resolves although its request has no answer, as leave returns the wait for turns.
  await leaving
})
