/*
 * Checks when a basket refuses to be ordered, by rendering useBaskets with a mocked cart of one
 * line and reading the result. The tests change the shared line and place between renders.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { stubStorage } from '@/core/stubStorage'
import { beginTransfer, endTransfer } from '../checkout/openTransfer'
import { PICKUP, placeAt } from '../checkout/places'
import { type StoreBasket, useBaskets } from './useBaskets'

stubStorage('localStorage')
vi.stubGlobal('window', {})

const added_at = new Date().toISOString()
const bread = {
  signature: 'b',
  product: { id: 'b' },
  quantity: 1,
  modifiers: [],
  store_id: 's',
  added_at,
}
/**
 * The mocked cart hands out this same object, so a test that changes own.s must put the pickup
 * back for the next one.
 */
const own = { s: PICKUP }
vi.mock('../CartProvider', () => ({
  useCart: () => ({
    cart: [bread],
    itemsByStore: [{ store_id: 's', store_slug: 's', items: [bread] }],
    places: { last: PICKUP, own },
  }),
}))

function refusal(): string | null {
  let found: StoreBasket[] = []
  const Screen = () => {
    found = useBaskets().baskets
    return null
  }
  const client = new QueryClient()
  // Rendering to a string runs no effects, so no store is asked and the basket is built from the
  // cart alone.
  renderToString(createElement(QueryClientProvider, { client }, createElement(Screen)))
  return found[0]!.refusal
}

test("a delivery without an address doesn't become a pickup", () => {
  expect(refusal()).toBeNull()
  own.s = placeAt('')
  expect(refusal()).toContain('escribe la dirección')
  own.s = PICKUP
})

test('what is being transferred in another tab is not ordered again for cash', () => {
  beginTransfer('s')
  expect(refusal()).toContain('Empezaste a pagarlo por transferencia')
  // Dates the line after the start of the transfer, which then no longer concerns it.
  bread.added_at = new Date(Date.now() + 1).toISOString()
  expect(refusal(), 'other goods, taken instead').toBeNull()
  endTransfer('s')
  expect(refusal()).toBeNull()
})
