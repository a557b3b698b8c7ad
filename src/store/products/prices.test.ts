/*
 * Checks how `unitPriceUsd` adds options to a base price, and how an offer replaces or lowers the
 * result.
 */
import { expect, test } from 'vitest'
import type { ProductModifier } from '@/store/records'
import { unitPriceUsd } from './prices'

const option = (fields: Partial<ProductModifier>): ProductModifier => ({
  id: '1',
  name: 'Queso',
  ...fields,
})

test('an option adds its price once, whatever quantity it is linked to', () => {
  // The linked quantity is never multiplied in: 10 + 2 makes 12, not 10 + 2 × 1.5 = 13.
  const cheese = option({
    price_adjustment_usdt: '2',
    linked_product_id: '9',
    linked_product_qty: '1,5',
  })
  expect(unitPriceUsd({ price_usdt: '10' }, [cheese])).toBe(12)
  expect(unitPriceUsd({ price_usdt: 10 }, [option({ price_adjustment: 0.5 })])).toBe(10.5)
})

const offer = { offer_id: '1', claim_id: '1' }
// An override, even 0, wins before any discount is read, while null falls through to the discount.
// Discounts are held between 0 and 100, so 150 gives 0 and -10 leaves 10.
test.each([
  [{ unit_price_override_usdt: 5 }, 5],
  [{ unit_price_override_usdt: 0 }, 0],
  [{ unit_price_override_usdt: null, discount_percent: '20' }, 8],
  [{ discount_percent: 150 }, 0],
  [{ discount_percent: -10 }, 10],
  [{ discount_percent: 33 }, 6.7],
])('an offer of %j makes 10 dollars %d', (pricing, price) => {
  expect(unitPriceUsd({ price_usdt: 10 }, [], { ...offer, ...pricing })).toBe(price)
})
