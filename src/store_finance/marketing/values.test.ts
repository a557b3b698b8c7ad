/*
 * Checks how typed text and stored settings become the values that are sent or shown, mostly at
 * the edges: fractions, empty fields, negative counts, a price of 0 and a plan that was emptied.
 */
import { expect, test } from 'vitest'
import {
  EMPTY_OFFER,
  loyaltyUpdateOf,
  loyaltyValuesOf,
  newOfferOf,
  offeredFor,
  planOf,
  questionBefore,
} from './values'

// "0.5" is cut to 0, which isn't positive, so each field falls back to its own default: 1 for the
// reward, 10 for the share limit.
test.each([
  ['0.5', 1, 10],
  ['2.9', 2, 2],
  ['', 1, 10],
  ['-2', 1, 10],
])('a count typed as "%s" is sent as %i, a share limit as %i', (typed, count, limit) => {
  const values = { ...loyaltyValuesOf({}), reward: typed, shareLimit: typed }
  expect(loyaltyUpdateOf(values, {})).toMatchObject({
    loyalty_fires_reward: count,
    loyalty_share_limit: limit,
  })
  expect(newOfferOf({ ...EMPTY_OFFER, quantity: typed }).quantity).toBe(count)
})

// 1.5 × 2 is 3.00, and half of that with 50 % off is 1.50.
test.each([
  ['', '$3,00 por 2 unidades'],
  ['50', '$1,50 por 2 unidades'],
])('a "2x1" with "%s" %% off says what it costs: %s', (discount_percent, cost) => {
  const offer = newOfferOf({ ...EMPTY_OFFER, quantity: '2', discount_percent })
  expect(offeredFor({ id: 1, name: 'Cachito', price_usdt: 1.5 }, offer)).toContain(cost)
})

// An empty price becomes null, not 0, so it raises no question.
test.each([
  ['50', '0', true],
  ['50', '', false],
  ['50', '5', false],
  ['', '0', false],
])('an offer with "%s" % off at the price "%s" is asked about: %s', (discount, price, isAsked) => {
  const offer = { ...EMPTY_OFFER, discount_percent: discount, price_override_usdt: price }
  expect(questionBefore(newOfferOf(offer)) !== null).toBe(isAsked)
})

// A null plan stays empty, because a destructuring default replaces only undefined.
test.each([
  [{ marketingPlan: 'Antiguo' }, 'Antiguo'],
  [{ marketingPlan: 'Antiguo', marketing_plan: null }, ''],
  [{ marketing_plan: { meta: 1 } }, '{\n  "meta": 1\n}'],
])('the plan of %o', (settings, text) => {
  expect(planOf(settings).text).toBe(text)
})
