/*
 * Checks which origin the back end's address falls back to in a browser and in the native shell.
 */
import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})

test.each([
  ['in a browser', false, 'https://app.tarvoqor.example'],
  ['inside the phone', true, 'https://tarvoqor.example'],
])('the back end of a page %s', async (_where, isNative, expected) => {
  // The settings are worked out on import, so each case needs a fresh module.
  vi.resetModules()
  vi.stubEnv('VITE_PUBLIC_WEB_ORIGIN', 'https://tarvoqor.example/')
  vi.stubGlobal('window', {
    location: new URL('https://app.tarvoqor.example'),
    Capacitor: { isNativePlatform: () => isNative },
  })
  expect((await import('./settings')).API_BASE_URL).toBe(expected)
})
