/*
 * Checks `useWrite` without a browser: a throwaway component is rendered to a string, and its
 * `run` is then called directly. A server render draws once and ignores later state changes, so
 * the tests read the result of `run`, the toasts and the mocked `readAgain`. Toasts outlive a
 * test, so those that expect an empty list come before those that leave failures behind.
 */
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { HttpFailure, showFailure } from '@/core/net/failures'
import { readAgain, sharedKey } from '@/core/net/queryClient'
import { currentToasts } from '@/ui/overlays/toast'
import { useWrite, type Write } from './useWrite'

const ROWS = sharedKey('rows')
/**
 * `refreshUser` gets this promise, which doesn't settle: a `run` that waited for the refresh would
 * hang its test.
 */
const never = () => new Promise<never>(() => {})

vi.mock(import('@/core/net/queryClient'), async (original) => ({
  ...(await original()),
  readAgain: vi.fn(),
}))
vi.mock('@/core/session/session', () => ({ useAuth: () => ({ refreshUser: never }) }))

type Called = ReturnType<typeof useWrite<string>>

type Part = Pick<Write<string, unknown>, 'send'> & Partial<Write<string, unknown>>

/**
 * `write` is spread after the defaults, so a test can replace `failure` even with null, but
 * `refreshes` stays `[ROWS]`.
 */
function called(write: Part): Called {
  let found: Called
  const Screen = () => {
    found = useWrite({ refreshesUser: true, failure: 'Error', ...write, refreshes: [ROWS] })
    return null
  }
  renderToString(createElement(Screen))
  return found!
}
const runOf = (write: Part) => called(write).run

test('an error after the answer is no failed write, and the result waits for no refresh', async () => {
  const logged = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const run = runOf({ send: async () => 'ok', onSuccess: () => JSON.parse('{') })
  expect(await run('a')).toBe(true)
  expect(currentToasts()).toEqual([])
  expect(logged).toHaveBeenCalledOnce()
  expect(readAgain).toHaveBeenCalledWith([ROWS])
})

test.each([
  ['the write', {}],
  ['its screen', { failure: null, onFailure: (error: unknown) => showFailure(error, '') }],
])('what %s says of a failed try goes with the next one', async (_, telling) => {
  const send = vi.fn(async () => 'ok').mockRejectedValueOnce(new Error('No se pudo'))
  const run = runOf({ send, ...telling })
  await run('a')
  expect(currentToasts()).toMatchObject([{ text: 'No se pudo' }])
  await run('a')
  expect(currentToasts()).toEqual([])
})

test('a write that came too late reads again what has changed', async () => {
  vi.mocked(readAgain).mockClear()
  const refused = (status: number) => async () =>
    Promise.reject(new HttpFailure('PUT', '/rows', status))
  await runOf({ send: refused(400) })('a')
  expect(readAgain).not.toHaveBeenCalled()
  // `times` counts from 0, so 404 has to bring the calls to 1, 409 to 2 and 410 to 3.
  for (const [times, status] of [404, 409, 410].entries()) {
    await runOf({ send: refused(status) })('a')
    expect(readAgain).toHaveBeenCalledTimes(times + 1)
  }
})

test('different rows change at the same time, and each only once', async () => {
  const send = vi.fn(async (row: string) =>
    row === 'full' ? Promise.reject(new Error('Lleno')) : row,
  )
  const run = runOf({ send, rowOf: (row) => row })
  // The second 'a' finds its row still under way and gives false without sending, so four runs
  // make three sendings.
  expect(await Promise.all(['a', 'a', 'b', 'full'].map(run))).toEqual([true, false, true, false])
  expect(send).toHaveBeenCalledTimes(3)
})

test('the function that tells which rows are being sent keeps no other data alive', async () => {
  // `sale` is created in a function of its own, so that no variable of the test holds it.
  const drawWith = (sale: object) =>
    [called({ send: async () => sale }).isRunningFor, new WeakRef(sale)] as const
  const [isRunningFor, sale] = drawWith({ lines: 40 })
  // V8 adds `gc` only to contexts made after the flag is set, hence the new one.
  setFlagsFromString('--expose-gc')
  const collect = runInNewContext('gc') as () => void
  const isGone = () => {
    collect()
    return sale.deref() === undefined
  }
  await expect.poll(isGone).toBe(true)
  // This late call also keeps `isRunningFor` itself alive during the polling; otherwise both could
  // be collected together, which would prove nothing.
  expect(isRunningFor('a')).toBe(false)
})
