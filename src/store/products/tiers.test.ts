/*
 * Checks how a product's tier rules and its till flag together decide who may buy it at the till.
 */
import { expect, test } from 'vitest'
import type { Product, TierAssignment } from '@/store/records'
import { isForTillBuyer } from './tiers'

const member = { tier_id: 7, mode: 'include' } as const
const notWholesale = { tier_id: 8, mode: 'exclude' } as const

// One `include` rule limits the product to named tiers; with only `exclude` rules, the named tiers
// are shut out. In the last row the flag is false, so the rules aren't consulted.
test.each<[string, boolean, TierAssignment[], boolean[]]>([
  ['for all', true, [], [true, true, true]],
  ['for members', true, [member], [false, true, false]],
  ['for all but wholesale', true, [notWholesale], [true, true, false]],
  ['for members, though the till sells it to all', false, [member], [true, true, true]],
])('a product %s', (_, tier_visibility_affects_pos, assigned_tiers, expected) => {
  const product = { id: 1, name: 'Boxeo', tier_visibility_affects_pos, assigned_tiers } as Product
  // A buyer without a name, a member, a wholesaler.
  expect([undefined, '7', 8].map((tier) => isForTillBuyer(product, tier))).toEqual(expected)
})
