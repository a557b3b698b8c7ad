/*
 * Drives `readPosition` with a stubbed device and a fake clock through three outcomes: a good
 * position after rough ones, only rough ones, and silence.
 */
import { expect, test, vi } from 'vitest'
import { readPosition } from './devicePosition'

test('a rough position is asked for again, and a device that never answers is given up', async () => {
  vi.useFakeTimers()
  const answers = [{ accuracy: 1800 }, { accuracy: 900 }, { accuracy: 20, latitude: 1 }]
  const getCurrentPosition = vi.fn((found) => found({ coords: answers.shift() }))
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
  const ask = async () => {
    const patience = { maximumAge: 60_000, timeout: 12_000, answersWithin: 20_000 }
    const texts = { unavailable: 'Sin ubicación', timeout: 'Tardó', otherwise: '' }
    const reading = readPosition(patience, texts)
    await vi.runAllTimersAsync()
    return reading
  }
  expect(await ask()).toMatchObject({ point: { lat: 1 } })
  // The third request goes out 1000 ms after the first rough answer, and accepts no position older
  // than that.
  expect(getCurrentPosition.mock.lastCall).toMatchObject([{}, {}, { maximumAge: 1000 }])

  getCurrentPosition.mockImplementation((found) =>
    found({ coords: { accuracy: 1800, latitude: 8 } }),
  )
  // Rough answers repeat until 12 s have passed, before the 20 s limit could report a timeout.
  expect(await ask()).toEqual({ failure: 'Sin ubicación', about: { lat: 8 } })
  getCurrentPosition.mockImplementation(() => undefined)
  expect(await ask()).toEqual({ failure: 'Tardó' })
})
