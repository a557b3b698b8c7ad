/*
 * Drives the position watch with a stubbed geolocation and fake timers: the tests take the
 * callbacks handed to the browser's watch, call them as a device would, and move the clock by
 * hand. The first checks how reports are spaced and what stopping ends, the second which errors
 * count as a failure and when.
 */
import { expect, test, vi } from 'vitest'
import { readPosition } from '@/core/places/devicePosition'
import { watchPosition } from './watchPosition'

test('a position is sent every four seconds at most, including the last one, and none after the end', async () => {
  vi.useFakeTimers()
  const geolocation = { watchPosition: vi.fn(), clearWatch: vi.fn(), getCurrentPosition: vi.fn() }
  vi.stubGlobal('navigator', { geolocation })
  const sent: number[] = []
  const stop = watchPosition(({ lat }) => sent.push(lat), vi.fn())
  const moveTo = (latitude: number) => {
    geolocation.watchPosition.mock.lastCall![0]({ coords: { latitude } })
    vi.advanceTimersByTime(900)
  }
  // The fixes come 900 ms apart, so 3600 ms have passed after the fourth: 1 went out at once, and
  // 2 and 3 were each overwritten while waiting.
  for (const latitude of [1, 2, 3, 4]) moveTo(latitude)
  expect(sent).toEqual([1])
  // Completes the 4000 ms pause, whose end sends the latest waiting fix, 4.
  vi.advanceTimersByTime(400)
  expect(sent).toEqual([1, 4])
  moveTo(5)
  const ask = () => readPosition({ maximumAge: 0, timeout: 12_000 }, { otherwise: '' })
  expect((await ask()).point, 'a device at rest answers the watch alone').toMatchObject({ lat: 5 })
  expect(geolocation.getCurrentPosition).not.toHaveBeenCalled()
  stop()
  // Fix 5 was still waiting; stopping cleared its timer, so it never goes out.
  vi.runAllTimers()
  expect(sent).toEqual([1, 4])
  // Not awaited, because the stubbed getCurrentPosition never answers.
  void ask()
  expect(geolocation.getCurrentPosition).toHaveBeenCalled()
  expect(geolocation.clearWatch).toHaveBeenCalled()
})

test('only a refused access ends the reports, and a minute without a position is told', () => {
  vi.useFakeTimers()
  const geolocation = { watchPosition: vi.fn(), clearWatch: vi.fn() }
  vi.stubGlobal('navigator', { geolocation })
  const failed = vi.fn()
  const watch = () => {
    failed.mockClear()
    watchPosition(vi.fn(), failed)
    const [heard, lost] = geolocation.watchPosition.mock.lastCall!
    return { find: () => heard({ coords: {} }), lose: (code: number) => lost({ code }) }
  }
  const indoors = watch()
  // Before any fix the first error is told after 0 ms; the later ones start no second timer, hence
  // one call.
  for (const code of [3, 2, 3]) {
    indoors.lose(code)
    vi.advanceTimersByTime(15_000)
  }
  expect(failed).toHaveBeenCalledExactlyOnceWith(true)

  const road = watch()
  road.find()
  road.lose(3)
  vi.advanceTimersByTime(50_000)
  // This fix cancels the countdown of 60 s begun by the loss; without that, it would run out 10 s
  // into the next 50.
  road.find()
  vi.advanceTimersByTime(50_000)
  expect(failed).not.toHaveBeenCalled()
  road.lose(2)
  vi.advanceTimersByTime(60_000)
  expect(failed).toHaveBeenCalledExactlyOnceWith(true)

  const refused = watch()
  refused.find()
  refused.lose(1)
  expect(failed).toHaveBeenCalledExactlyOnceWith(false)
})
