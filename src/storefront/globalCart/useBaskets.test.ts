import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import type { CartLine } from '@/store/orders/cartRecords'
import { placeAt } from '../checkout/places'
import { type StoreBasket, useBaskets } from './useBaskets'

const bread = { signature: 'b', product: { id: 'b' }, quantity: 1, modifiers: [], store_id: 's' }

vi.stubGlobal('window', {})
vi.mock('../CartProvider', () => ({
  useCart: () => ({
    cart: [bread],
    itemsByStore: [{ store_id: 's', store_slug: 's', items: [bread as unknown as CartLine] }],
    places: { last: placeAt(''), own: { s: placeAt('') } },
  }),
}))

test('who asked for a delivery without an address is not left to pick it up', () => {
  let found: StoreBasket[] = []
  const Screen = () => {
    found = useBaskets().baskets
    return null
  }
  renderToString(
    createElement(QueryClientProvider, { client: new QueryClient() }, createElement(Screen)),
  )
  expect(found[0]!.refusal).toContain('dirección')
})
