/*
 * Pins how typed buyer details are cleaned for the request, and which of them are left out of it.
 */
import { expect, test } from 'vitest'
import { NO_ENTRIES, normalizeBuyerPhone, purchaseFormOf } from './purchaseForm'

// In the row with "+0414", the plus doesn't lead to 58, so only the digits count, and their
// leading 0 then becomes "+58".
test.each([
  ['0414-123.45.67', '+584141234567'],
  [' +58 414 1234567', '+584141234567'],
  ['4141234567', '4141234567'],
  ['+04141234567', '+584141234567'],
  ['584141234567', '584141234567'],
  ['+57 300 1234567', '573001234567'],
  ['no tengo', ''],
])('the phone "%s" is sent as "%s"', (typed, sent) => {
  expect(normalizeBuyerPhone(typed)).toBe(sent)
})

test('a reference is sent only with a transfer, and empty fields are left out', () => {
  const entries = { ...NO_ENTRIES, document: 'v-12.345.678', email: ' ', reference: 'ab 12' }
  expect(purchaseFormOf({ ...entries, method: 'mobile' })).toMatchObject({
    buyerDocument: 'V12345678',
    paymentReference: 'AB12',
  })
  // Stringifying drops undefined fields, so the exact text proves that no key is sent for them.
  expect(JSON.stringify(purchaseFormOf(entries, ''))).toBe(
    '{"buyerName":"","buyerDocument":"V12345678","buyerPhone":"","paymentMethod":"cash"}',
  )
})
