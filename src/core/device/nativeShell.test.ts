/*
 * Checks which address the shell hands to the system's browser, and which version it reports. The
 * Capacitor plugins and the environment are mocked, so no device is needed.
 */
import { expect, test, vi } from 'vitest'
import { writeStored } from '@/core/storage'
import { DEFAULT_DOWNLOAD_URL, getAppVersion, openOutside } from './nativeShell'

/**
 * Vitest lifts `vi.mock` above the imports, so the spy its factory uses has to be hoisted too.
 */
const open = vi.hoisted(() => vi.fn<(options: { url: string }) => Promise<void>>())
vi.mock('@capacitor/browser', () => ({ Browser: { open } }))
vi.mock('@capacitor/app', () => ({ App: { getInfo: async () => ({ version: '1.1.0' }) } }))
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

test('the first calls after an update no longer name the version that was refused', async () => {
  // An older version left in storage must give way to the one the `App` plugin reports.
  writeStored('tq_app_version', '1.0.0')
  expect(await getAppVersion()).toBe('1.1.0')
})
