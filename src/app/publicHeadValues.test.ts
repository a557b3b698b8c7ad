/*
 * Checks which title and `noindex` a path gets, and how its addresses are built. The settings are
 * replaced first, so that the expected texts don't depend on the real origin and slogan.
 */
import { expect, test, vi } from 'vitest'

// The other settings stay real; only the two that appear in the expected values are fixed.
vi.mock(import('@/core/settings'), async (original) => ({
  ...(await original()),
  PUBLIC_WEB_ORIGIN: 'https://tarvoqor.example',
  SITE_SLOGAN: 'Todo en uno',
}))
/**
 * Imported after the mock, because the default title and picture are put together once, when the
 * module loads.
 */
const { publicHeadValues } = await import('./publicHeadValues')

const DEFAULT = 'TARVOQOR - Todo en uno'

// The store rows mark the borders of the patterns: a slash after the slug, or a staff page, leads
// back to the default.
test.each([
  ['/', DEFAULT, false],
  ['/login', 'Iniciar Sesión | TARVOQOR', true],
  ['/login/', 'Iniciar Sesión | TARVOQOR', true],
  ['/bingo-online', 'Bingo Online Venezuela — TarvoQOR', false],
  ['/gift-link/abc', 'Regalo TARVOQOR', false],
  ['/market/lugar/plaza', 'Lugar en TARVOQOR', false],
  ['/store/abc', 'Tienda en TARVOQOR', false],
  ['/store/abc/', DEFAULT, false],
  ['/store/abc/invoice/12', 'Factura | TARVOQOR', true],
  ['/store/abc/qr', 'Pago QR | TARVOQOR', true],
  ['/store/abc/qr/77', 'Pago QR | TARVOQOR', true],
  ['/store/abc/dashboard', DEFAULT, false],
  ['/store/qr-express/dashboard', DEFAULT, false],
])('%s is "%s"', (path, title, noindex) => {
  expect(publicHeadValues(path)).toMatchObject({ title, noindex })
})

test('addresses are the public site’s, and only the social card’s has the query', () => {
  expect(publicHeadValues('/store/abc/invoice/12', '?from=orders')).toMatchObject({
    canonical: 'https://tarvoqor.example/store/abc/invoice/12',
    url: 'https://tarvoqor.example/store/abc/invoice/12?from=orders',
    image: 'https://tarvoqor.example/logo_og.png',
    keywords: expect.stringContaining('super app Venezuela') as string,
  })
})
