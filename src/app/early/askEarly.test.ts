/*
 * Runs the early loading script against a stubbed page, in a browser that knows `preload` but not
 * `modulepreload`, and checks that the cover is still requested.
 */
import { afterEach, expect, test, vi } from 'vitest'

vi.mock('@/core/environment', () => ({ baseOrigin: 'http://localhost', isNativeShell: false }))

afterEach(() => vi.unstubAllGlobals())

test('a store’s cover loads early, even in a browser without links to modules', async () => {
  const known = ['preload']
  const asked: string[] = []
  const append = (link: HTMLLinkElement) => {
    asked.push(link.as)
    // A browser reports nothing about a link that it doesn't know.
    if (known.includes(link.rel)) link.onload?.({} as Event)
  }
  const createElement = () => ({ relList: { supports: (rel: string) => known.includes(rel) } })
  vi.stubGlobal('document', { head: { append }, createElement })
  vi.stubGlobal('window', { location: { pathname: '/store/pan' } })
  // The build normally fills this in.
  vi.stubGlobal('FILES_OF', {
    '@/storefront/StorefrontPage': ['/a.js'],
    '@/shell/ProtectedLayout': [],
  })
  vi.stubGlobal('fetch', async () => Response.json({ store: { id: 1, cover_url: '/cover.webp' } }))
  // The script starts as it is imported, so the stubs must be in place before. It hands back no
  // promise to wait for, hence the polling below.
  await import('./askEarly')
  await vi.waitFor(() => expect(asked).toEqual(['image']))
})
