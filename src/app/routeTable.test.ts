/*
 * Holds the route table against the path builders and the rules for visitors, so that a change to
 * one of them alone shows up here.
 */
import { matchRoutes } from 'react-router'
import { expect, test } from 'vitest'
import { paths } from '@/core/links/paths'
import { isPublicPath, staysWithoutSession } from '@/core/session/publicPaths'
import { framedRoutes, openRoutes } from './routeTable'

const routes = [...openRoutes, ...framedRoutes].map(({ path }) => ({ path }))
/**
 * Unescaped, the slash would split the part in two, and '?' or '#' would cut the path short.
 */
const ODD = 'a/b ?#ñ'

test('every path that the application builds has a route, and keeps its parts', () => {
  for (const [name, build] of Object.entries(paths)) {
    const address =
      typeof build === 'string' ? build : (build as (...parts: string[]) => string)(ODD, ODD)
    // Leaves only the path, as routes don't match a query or hash.
    const { pathname } = new URL(address, 'https://tarvo.test')
    const [match] = matchRoutes(routes, pathname) ?? []
    expect(match, `${name}: ${pathname}`).toBeDefined()
    const parts = Object.values(match!.params).filter(Boolean)
    // The router decodes parameters, so a part escaped once comes back exactly as it went in.
    expect(parts.every((part) => part === ODD)).toBe(true)
  }
})

test('an expired session leaves a page open that needs none', () => {
  for (const { path } of openRoutes) {
    expect(staysWithoutSession({ pathname: path.replace(/:\w+/, 'x'), hash: '' }), path).toBe(true)
  }
})

// Both functions must agree on each row, whatever the case or last slash.
test.each([
  ['/STORE/abc/', true],
  ['/Market/Lugar/plaza-x', true],
  ['/store/abc/qr', true],
  ['/store/abc/qr/7f3c', false],
  ['/store/abc/pos', false],
  ['/profile', false],
])('visitors and %s: %s', (pathname, isOpen) => {
  expect(isPublicPath(pathname)).toBe(isOpen)
  expect(staysWithoutSession({ pathname, hash: '' })).toBe(isOpen)
})
