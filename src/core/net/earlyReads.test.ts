import { afterEach, expect, test, vi } from 'vitest'
import { startEarlyRead, takeEarlyRead } from './earlyReads'

afterEach(() => vi.unstubAllGlobals())

test('an early answer serves the first call alone, and none that came before it', async () => {
  const asked: string[] = []
  vi.stubGlobal('window', {})
  vi.stubGlobal('fetch', (request: Request) => {
    asked.push(new URL(request.url).pathname)
    return Promise.resolve(new Response('[]'))
  })
  const call = (path: string, method = 'GET') =>
    takeEarlyRead(new Request(`http://localhost${path}`, { method }))
  const begin = (path: string) => startEarlyRead(`http://localhost${path}`, null)

  await begin('/a')
  expect(call('/a')).toBeDefined()
  expect(call('/a')).toBeUndefined()

  // The application was faster: an answer to the same would lie there until it is old.
  expect(call('/b')).toBeUndefined()
  expect(begin('/b')).toBeUndefined()
  expect(call('/b')).toBeUndefined()

  await begin('/c')
  void call('/sale', 'POST')
  expect(call('/c')).toBeUndefined()
  expect(asked).toEqual(['/a', '/c'])
})
