/*
 * Checks that buyerOf gives the customer's phone in place of a generated name, on both record
 * shapes, and keeps that name when no phone is known.
 */
import { expect, test } from 'vitest'
import { buyerOf } from './orderStatus'

test('a buyer with a generated name is called by their phone', () => {
  const customer = { phone: '+584125551234' }
  expect(buyerOf({ customer_name: 'u318134898', customer })).toBe(customer.phone)
  expect(buyerOf({ customer_name: 'u318134898' })).toBe('u318134898')
  expect(buyerOf({ customer_name: 'María', customer })).toBe('María')
  expect(buyerOf({ customer: { ...customer, name: 'u318134898' } }), 'on an invoice').toBe(
    customer.phone,
  )
})
