/*
 * Checks that a link back needs both a store and a product, and that path and query are escaped.
 */
import { expect, test } from 'vitest'
import { returnLinkOf } from './returnLink'

test.each([
  ['from_store=a', undefined],
  ['product_id=p', undefined],
  ['from_store=a&product_id=p', '/store/a?cv_callback=true&cv_id=7&product_id=p&from_store=a'],
  [
    'modifier_group=Tu%20plan&from_store=../b&modifier_id=m&product_id=p',
    '/store/..%2Fb?cv_callback=true&cv_id=7&product_id=p&modifier_id=m&modifier_group=Tu+plan&from_store=..%2Fb',
  ],
])('"%s" leads back to %s', (query, link) => {
  // A refused query gives null, which ?. turns into undefined.
  expect(returnLinkOf(new URLSearchParams(query))?.(7)).toBe(link)
})
