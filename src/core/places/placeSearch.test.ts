/*
 * Checks the timing of the place search against a mocked `http.get` and a fake clock. Each test
 * types through `type`, which cancels the search before it, as a field does when its text changes.
 * The mocks are shared, so their calls are cleared before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { http } from '@/core/net/http'
import { searchDirectory } from './placeSearch'

const get = vi.spyOn(http, 'get')
const onFound = vi.fn()
const onLoading = vi.fn()
const asked = () => get.mock.calls.map(([, options]) => options?.params?.q)

/** Types a text, which takes the place of the one before, and waits. */
let drop = () => {}
async function type(text: string, restMs: number) {
  drop()
  drop = searchDirectory(text, { onFound, onLoading })
  await vi.advanceTimersByTimeAsync(restMs)
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
})
afterEach(() => vi.useRealTimers())

test('a text is looked up only once its typing has paused', async () => {
  get.mockResolvedValue({ results: ['Petare'] })
  await type('P', 1000)
  await type('Pe', 300)
  // One millisecond short of the 400 ms pause, so nothing is asked yet; "P" rested far longer and
  // was not looked up either.
  await type('Pet', 399)
  expect(asked()).toEqual([])
  await type('Petar', 400)
  expect(asked()).toEqual(['Petar'])
  expect(onFound.mock.calls).toEqual([[['Petare']]])
  expect(onLoading.mock.calls).toEqual([[true], [false]])
})

test('a late answer for an older text is dropped', async () => {
  get.mockImplementationOnce(
    () => new Promise((resolve) => setTimeout(() => resolve({ results: ['Maracay'] }), 2000)),
  )
  get.mockResolvedValueOnce({ results: ['Petare'] })
  await type('Mara', 500)
  // The answer for "Mara" arrives during this wait, after its search was dropped, so only "Petare"
  // may reach `onFound`.
  await type('Petare', 3000)
  expect(onFound.mock.calls).toEqual([[['Petare']]])
})

test('a failure ends the search and changes nothing', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  get.mockRejectedValueOnce(new Error('sin red'))
  await type('Petare', 500)
  expect(onFound).not.toHaveBeenCalled()
  expect(onLoading).toHaveBeenLastCalledWith(false)
})
