/*
 * Checks the texts built for sharing a product: link, price, referrer and the cut of a long
 * description. Both tests vary one sample pizza, so each expectation depends on the fields it
 * overrides.
 */
import { expect, test } from 'vitest'
import { shareTexts } from './shareTexts'

const store = { slug: 'uno', name: 'Uno' }
const pizza = { id: 7, name: 'Pizza', price_usdt: '12.5' }

test('a shared product has its link, price and sharer', () => {
  const { link, text, price } = shareTexts({ ...pizza, description: 'Rica' }, store, 'maria')
  expect(link).toMatch(/\/store\/uno\?product=7&ref=maria$/)
  expect(text).toBe(`${link}\n\n¡Mira este producto en Uno!\n\n🛍️ Pizza\n💰 12,50 USD\n\nRica`)
  expect(price).toBe('$12,50 USD')
  // With a list price of 12.5 beside a price of 9, the shared price is the list price.
  const cheaper = { ...pizza, price_usdt: 9, list_price_usdt: 12.5 }
  expect(shareTexts(cheaper, store, null).price, 'for whoever gets it').toBe('$12,50 USD')
  expect(shareTexts(pizza, store, null).link).toMatch(/\?product=7$/)
})

test('a long description is cut between characters', () => {
  const messageFor = (description: string) =>
    shareTexts({ ...pizza, description }, store, null)
      .message.split('\n\n')
      .at(-1)
  // 99 letters and one emoji are 100 code points but 101 UTF-16 units, so counting by `length`
  // would cut this text.
  const exact = 'a'.repeat(99) + '🍕'
  expect(messageFor(exact)).toBe(exact)
  expect(messageFor(`${exact}!`)).toBe(`${exact}...`)
  // encodeURIComponent throws on half a surrogate pair, so a wrong cut would fail here.
  expect(shareTexts({ ...pizza, description: `${exact}!` }, store, null).whatsapp).toContain(
    'text=',
  )
})
