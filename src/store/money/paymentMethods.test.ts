/*
 * Checks that a switched-off method stays in the editable configuration, and that a blank label
 * falls back to the built-in one.
 */
import { expect, test } from 'vitest'
import { paymentMethodsConfigOf } from './paymentMethods'

test('the methods for editing include those switched off, and all have a name', () => {
  const config = paymentMethodsConfigOf({
    payment_methods: { usdt_tron: { enabled: false, label: ' ' }, fires: { label: ' Fuegos ' } },
  })
  expect(config.usdt_tron).toEqual({ enabled: false, label: 'USD Tron', instructions: '' })
  expect(config.fires).toEqual({ label: 'Fuegos', instructions: '' })
})
