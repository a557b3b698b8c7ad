/*
 * Checks the payment link inside the native shell, with the environment flag mocked and `window`
 * stubbed so that the two possible origins differ.
 */
import { expect, test, vi } from 'vitest'
import { PUBLIC_WEB_ORIGIN } from '@/core/settings'
import { invoiceLink } from './invoiceLink'

vi.mock('@/core/environment', async (original) => ({
  ...(await original<object>()),
  isNativeShell: true,
}))

test("inside the native shell a payment link doesn't begin with the shell's address", () => {
  vi.stubGlobal('window', { location: { origin: 'https://localhost' } })
  expect(invoiceLink('abc')).toBe(`${PUBLIC_WEB_ORIGIN}/transport/pay/abc`)
})
