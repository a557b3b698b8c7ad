/*
 * Follows early reads through the map that both functions share on the window: taken once, refused
 * after the application has asked, and dropped by a write.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { startEarlyRead, takeEarlyRead } from './earlyReads'

afterEach(() => vi.unstubAllGlobals())

test('an early answer serves only the first call that asks for it', async () => {
  const asked: string[] = []
  // Starts without a map, so the first `begin` has to create it.
  vi.stubGlobal('window', {})
  vi.stubGlobal('fetch', (request: Request) => {
    asked.push(new URL(request.url).pathname)
    return Promise.resolve(new Response('[]'))
  })
  // Carries no authorization header, which matches the null token in `begin`; otherwise the read
  // would be refused as another session's.
  const call = (path: string, method = 'GET') =>
    takeEarlyRead(new Request(`http://localhost${path}`, { method }))
  const begin = (path: string) => startEarlyRead(`http://localhost${path}`, null)

  await begin('/a')
  expect(call('/a')).toBeDefined()
  expect(call('/a')).toBeUndefined()

  // The application has asked for this already, so an early read would never be used.
  expect(call('/b')).toBeUndefined()
  expect(begin('/b')).toBeUndefined()
  expect(call('/b')).toBeUndefined()

  await begin('/c')
  // A write to any address voids every early read, even the unused one of "/c".
  void call('/sale', 'POST')
  expect(call('/c')).toBeUndefined()
  // "/b" is missing because its early read was turned down before any fetch.
  expect(asked).toEqual(['/a', '/c'])
})
