/*
 * Checks that printableLink keeps an existing scheme in either case, adds a missing one, and moves
 * local addresses to the public origin.
 */
import { expect, test } from 'vitest'
import { printableLink } from './printableLink'

test.each([
  ['HTTPS://tarvo.test/r?ref=ana', 'HTTPS://tarvo.test/r?ref=ana'],
  ['tarvo.test/r?ref=ana', 'http://tarvo.test/r?ref=ana'],
  ['localhost:3000/r?ref=ana', 'https://public.test/r?ref=ana'],
  ['http://127.0.0.1/r', 'https://public.test/r'],
])('%s is printed as %s', (link, printed) => {
  // Passing the origin keeps the result independent of where the test runs.
  expect(printableLink(link, 'https://public.test')).toBe(printed)
})
