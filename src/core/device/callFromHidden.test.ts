/*
 * Checks when an event sends a push to the page's own user: a hidden page or a deserted computer
 * does, and repeated events for one address are held back. `http.post` is replaced by a spy, so
 * the tests count requests.
 */
import { expect, test, vi } from 'vitest'
import { http } from '@/core/net/http'
import { callFromHidden } from './callFromHidden'

test('a match notifies a hidden phone once, and again once its owner has looked', () => {
  // A real `EventTarget`, so that the dispatched event reaches the listener that forgets the last
  // call.
  const page = Object.assign(new EventTarget(), { hidden: true })
  vi.stubGlobal('document', page)
  const send = vi.spyOn(http, 'post').mockResolvedValue(undefined)
  const call = (text: string) => callFromHidden('maria', text, '/tictactoe/room/1')
  call('Empezó tu partida')
  call('¡Es tu turno!')
  expect(send).toHaveBeenCalledTimes(1)
  page.dispatchEvent(new Event('visibilitychange'))
  call('¡Es tu turno!')
  expect(send).toHaveBeenCalledTimes(2)
})

test('a message that is read late notifies only if nothing else has since', async () => {
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: true }))
  vi.useFakeTimers()
  const send = vi.spyOn(http, 'post').mockReset().mockResolvedValue(undefined)
  send.mockRejectedValueOnce(new Error('No line'))
  // The moment stays fixed while the clock moves on. The first request fails and is forgotten, so
  // the second call sends. That one is noted ten seconds after the event, and the difference of
  // -10 seconds holds back the third.
  const happenedAt = Date.now()
  const call = () => callFromHidden('maria', 'Tienes un nuevo mensaje', '/messages', happenedAt)
  for (const calls of [1, 2, 2]) {
    call()
    await vi.advanceTimersByTimeAsync(10_000)
    expect(send).toHaveBeenCalledTimes(calls)
  }
})

test('a computer notifies only when nobody sits at it', () => {
  vi.useFakeTimers()
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: false }))
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  const send = vi.spyOn(http, 'post').mockClear().mockResolvedValue(undefined)
  callFromHidden('maria', 'Tu transportista te escribió', '/transport')
  expect(send).not.toHaveBeenCalled()
  // Ten minutes without a sign of life exceed the three after which a computer counts as deserted.
  vi.advanceTimersByTime(10 * 60_000)
  callFromHidden('maria', 'Tu transportista te escribió', '/transport')
  expect(send).toHaveBeenCalledTimes(1)
})
