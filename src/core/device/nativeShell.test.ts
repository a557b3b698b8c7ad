import { expect, test, vi } from 'vitest'
import { DEFAULT_DOWNLOAD_URL, openOutside } from './nativeShell'

const open = vi.hoisted(() => vi.fn<(options: { url: string }) => Promise<void>>())
vi.mock('@capacitor/browser', () => ({ Browser: { open } }))
vi.mock('@/core/environment', () => ({
  isNativeShell: true,
  baseOrigin: 'https://tarvoqor.example',
}))

test.each([
  [DEFAULT_DOWNLOAD_URL, 'https://tarvoqor.example/app/download/android'],
  ['https://files.example/app.apk', 'https://files.example/app.apk'],
])('the shell, whose own host nobody else knows, opens %s at %s', async (address, url) => {
  vi.stubGlobal('window', { location: { href: 'https://app.tarvoqor.example/lobby' } })
  await openOutside(address)
  expect(open).toHaveBeenLastCalledWith({ url })
})
