import { afterEach, expect, test, vi } from 'vitest'

vi.mock(import('@/core/settings'), async (original) => ({
  ...(await original()),
  PUBLIC_WEB_ORIGIN: 'https://tarvoqor.example',
}))
const { productShareUrl, publicOrigin, storeQrUrl } = await import('./links')
const { mediaUrl, mediaUrlVersioned } = await import('./media')

const PUBLIC = 'https://tarvoqor.example'
const openPageAt = (origin: string) => vi.stubGlobal('window', { location: { origin } })
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['http://localhost:3000', PUBLIC],
  ['http://127.0.0.1:3000', PUBLIC],
  ['capacitor://app', PUBLIC],
  ['null', PUBLIC],
  ['', PUBLIC],
  ['http://192.168.1.20:3000', 'http://192.168.1.20:3000'],
  ['https://www.tarvoqor.example', 'https://www.tarvoqor.example'],
])('links made at %j begin with %s', (origin, expected) => {
  openPageAt(origin)
  expect(publicOrigin()).toBe(expected)
})

test('links that the Android application shares name the public site', () => {
  vi.stubGlobal('window', {
    location: { origin: 'https://app.tarvoqor.example' },
    Capacitor: { isNativePlatform: () => true },
  })
  expect(publicOrigin()).toBe(PUBLIC)
  expect(mediaUrl('/uploads/a.png')).toBe(`${PUBLIC}/uploads/a.png`)
})

test('links to a store and its products', () => {
  expect(storeQrUrl('pizzeria')).toBe(`${PUBLIC}/store/pizzeria/qr`)
  expect(productShareUrl('pizzeria', 42)).toBe(`${PUBLIC}/store/pizzeria?product=42`)
  expect(productShareUrl('pizzeria', 42, 'a b')).toBe(`${PUBLIC}/store/pizzeria?product=42&ref=a+b`)
  expect(productShareUrl('pizzeria', 0, 'abc')).toBe(`${PUBLIC}/store/pizzeria?ref=abc`)
  expect(productShareUrl('pizzeria', '')).toBe(`${PUBLIC}/store/pizzeria`)
})

test.each([
  [String.raw`backend\uploads\A.png`, `${PUBLIC}/uploads/A.png`],
  ['/uploads/a.png', `${PUBLIC}/uploads/a.png`],
  ['Uploads/a.png', `${PUBLIC}/Uploads/a.png`],
  [' https://cdn.example/a.png ', 'https://cdn.example/a.png'],
  ['data:image/png;base64,AA', 'data:image/png;base64,AA'],
  ['a.png', 'a.png'],
  ['  ', '  '],
  [null, null],
  [7, 7],
])('the picture %j loads from %j', (stored, address) => {
  expect(mediaUrl(stored)).toBe(address)
})

test.each([
  ['/uploads/a.png', '2024-05-01T10:00:00Z', `${PUBLIC}/uploads/a.png?v=2024-05-01T10%3A00%3A00Z`],
  ['http://cdn.example/uploads/a.png?w=2', 3, 'http://cdn.example/uploads/a.png?w=2&v=3'],
  ['/uploads/a.png', ' ', `${PUBLIC}/uploads/a.png`],
  ['https://cdn.example/a.png', 3, 'https://cdn.example/a.png'],
  ['blob:https://x/uploads/1', 3, 'blob:https://x/uploads/1'],
  [null, 3, null],
])('the picture %j in version %j', (stored, version, address) => {
  expect(mediaUrlVersioned(stored, version)).toBe(address)
})
