/*
 * Checks the flags that readEnvironment derives from a host name, a protocol and the shell's
 * bridge, using settings of its own in place of the configured ones.
 */
import { expect, test } from 'vitest'
import { readEnvironment } from './environment'

const settings = { publicOrigin: 'https://tarvo.test', hostingDomain: 'hosting.test' }
const read = (hostname: string, protocol = 'https:', bridge?: object) =>
  readEnvironment({ hostname, protocol }, bridge, settings)

test.each([
  ['localhost', { isLocalHost: true }],
  ['192.168.1.20', { isPrivateNetworkHost: true }],
  ['172.31.0.1', { isPrivateNetworkHost: true }],
  ['172.32.0.1', {}],
  ['tarvo.test', { isProductionHost: true }],
  ['www.tarvo.test', { isProductionHost: true }],
  ['app.hosting.test', { isProductionHost: true }],
  ['other.test', {}],
])('%s', (hostname, flags) => {
  // Spelling out all the flags also catches one that is true when it shouldn't be.
  expect(read(hostname)).toEqual({
    isLocalHost: false,
    isPrivateNetworkHost: false,
    isNativeShell: false,
    isProductionHost: false,
    ...flags,
  })
})

test('the Android shell is told by its bridge, and counts as production', () => {
  const inShell = read('app.tarvo', 'capacitor:', {})
  expect(inShell).toMatchObject({ isNativeShell: true, isProductionHost: true })
  // A bridge is present here but says that it isn't native, so the page counts as web.
  expect(read('app.tarvo', 'https:', { isNativePlatform: () => false }).isNativeShell).toBe(false)
})
