import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { readAgain, sharedKey } from '@/core/net/queryClient'
import { currentToasts } from '@/ui/overlays/toast'
import { useWrite, type Write } from './useWrite'

const ROWS = sharedKey('rows')
const never = () => new Promise<never>(() => {})

vi.mock(import('@/core/net/queryClient'), async (original) => ({
  ...(await original()),
  readAgain: vi.fn(),
}))
vi.mock('@/core/session/session', () => ({ useAuth: () => ({ refreshUser: never }) }))

function runOf(write: Pick<Write<string, unknown>, 'send' | 'rowOf' | 'onSuccess'>) {
  const found = vi.fn<(run: (row: string) => Promise<boolean>) => null>(() => null)
  const Screen = () =>
    found(useWrite({ ...write, refreshes: [ROWS], refreshesUser: true, failure: 'Error' }).run)
  renderToString(createElement(Screen))
  return found.mock.calls[0]![0]
}

test('a fault after the sending is no failed write, and no refresh is waited for', async () => {
  const logged = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const run = runOf({ send: async () => 'ok', onSuccess: () => JSON.parse('{') })
  expect(await run('a')).toBe(true)
  expect(currentToasts()).toEqual([])
  expect(logged).toHaveBeenCalledOnce()
  expect(readAgain).toHaveBeenCalledWith([ROWS])
})

test('two rows change side by side, and each only once', async () => {
  const send = vi.fn(async (row: string) =>
    row === 'full' ? Promise.reject(new Error('Lleno')) : row,
  )
  const run = runOf({ send, rowOf: (row) => row })
  expect(await Promise.all(['a', 'a', 'b', 'full'].map(run))).toEqual([true, false, true, false])
  expect(send).toHaveBeenCalledTimes(3)
})
