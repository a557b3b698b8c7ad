import { expect, test } from 'vitest'
import { paymentMethodsConfigOf } from './paymentMethods'

test('the methods for editing keep a method switched off, and name the unnamed', () => {
  const config = paymentMethodsConfigOf({
    payment_methods: { usdt_tron: { enabled: false, label: ' ' }, fires: { label: ' Fuegos ' } },
  })
  expect(config.usdt_tron).toEqual({ enabled: false, label: 'USD Tron', instructions: '' })
  expect(config.fires).toEqual({ label: 'Fuegos', instructions: '' })
})
