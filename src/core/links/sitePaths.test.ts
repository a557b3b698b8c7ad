/*
 * Checks which addresses may be followed: paths of this site by `sitePath`, outside links by
 * `safeHref`.
 */
import { expect, test } from 'vitest'
import { safeHref, sitePath } from './sitePaths'

const ORIGIN = 'https://tarvo.test'

// The tab and newline rows pass the pattern in `sitePath`; URL parsing then drops those
// characters, which leaves "//evil.test", another origin.
test.each([
  ['/store/abc?x=1#pago', true],
  ['/', true],
  ['//evil.test', false],
  ['/\\evil.test', false],
  ['/\t/evil.test', false],
  ['/\n/evil.test', false],
  ['https://evil.test', false],
  ['javascript:alert(1)', false],
  ['lobby', false],
  ['', false],
  [null, false],
])('%j stays on this site: %s', (text, stays) => {
  expect(sitePath(text, ORIGIN)).toBe(stays ? text : null)
})

test('an address from outside is opened only when it is http', () => {
  expect(safeHref(' HTTPS://tienda.test/a ')).toBe('HTTPS://tienda.test/a')
  for (const text of ['javascript:alert(1)', 'data:text/html,x', 'https://', undefined]) {
    expect(safeHref(text)).toBeUndefined()
  }
})
