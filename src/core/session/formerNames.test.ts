/*
 * Fills the storage with drafts under former and current names, runs the move once and compares
 * everything left, so a former key that stayed behind would fail too.
 */
import { expect, test } from 'vitest'
import { stubStorage } from '@/core/stubStorage'
import { carryOverFormerNames } from './formerNames'

test("a draft that an old tab has written joins the one with today's name", () => {
  const stored = stubStorage('localStorage')
  const put = (name: string, value: unknown) =>
    stored.set(`tq_draft_v1:${name}`, JSON.stringify(value))
  put('ana:game-results:tower', [{ id: 'b' }])
  put('ana:kept:game-results:tower', [{ id: 'a' }])
  put('ana:game-money', 100)
  // Both versions are numbers, so they are added: 100 + 100 = 200. The lists above are
  // concatenated, today's entries first.
  put('ana:kept:game-money', 100)
  put('ana:unanswered:7', { total: 12 })
  put('null:sale:7', { cart: [] })
  // Stays put because its owner is `shop`; the next one because no former name matches
  // `work:gift`.
  put('shop:tables:7', {})
  put('ana:work:gift', {})
  carryOverFormerNames()
  expect(
    Object.fromEntries([...stored].map(([key, value]) => [key.slice(12), JSON.parse(value)])),
  ).toEqual({
    'ana:kept:game-results:tower': [{ id: 'a' }, { id: 'b' }],
    'ana:kept:game-money': 200,
    'ana:kept:unanswered:7': { total: 12 },
    'null:left:sale:7': { cart: [] },
    'shop:tables:7': {},
    'ana:work:gift': {},
  })
})
