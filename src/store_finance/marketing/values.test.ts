import { expect, test } from 'vitest'
import { EMPTY_OFFER, loyaltyUpdateOf, loyaltyValuesOf, newOfferOf, planOf } from './values'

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

test.each([
  [{ marketingPlan: 'Antiguo' }, 'Antiguo'],
  [{ marketingPlan: 'Antiguo', marketing_plan: null }, ''],
  [{ marketing_plan: { meta: 1 } }, '{\n  "meta": 1\n}'],
])('the plan of %o', (settings, text) => {
  expect(planOf(settings).text).toBe(text)
})
