import { randomUUID } from 'node:crypto'
import { sameId, type WireId } from '@/core/wire'
import type { Discounted } from '@/store/money/discount'
import { isSale } from '@/store/orders/orderStatus'
import type { Customer } from '@/store/people/customers'
import { groupsOf } from '../server/groups.ts'
import type { StoredUser, World } from '../server/world.ts'
import type { StoredCustomer } from '../store_finance/customerSeed.ts'
import { ordersOf, totalOf } from './sales.ts'
import type { StoredOrder } from './storedOrder.ts'

export const customersOf = ({ storeCustomers }: World, storeId: WireId) =>
  storeCustomers.filter(({ store_id }) => sameId(store_id, storeId))

export const customerIn = (world: World, storeId: WireId, userId?: WireId | null) =>
  customersOf(world, storeId).find(({ user_id }) => sameId(user_id, userId))

/** Whoever has bought with an account is the store's customer, without being entered by hand. */
export function register(world: World, store_id: WireId, { id: user_id }: StoredUser): void {
  if (customerIn(world, store_id, user_id)) return
  world.storeCustomers.push({ id: randomUUID(), store_id, user_id, source: 'user' })
}

/** Their own discount, else their tier's, in percent. */
export const discountPercentFor = (
  { customerTiers }: World,
  { store_id, tier_id, discount_override_percentage }: StoredCustomer,
) =>
  discount_override_percentage ??
  customerTiers[store_id]?.find(({ id }) => id === tier_id)?.discount_percentage

/** What a store gives somebody who buys with their account. */
export function discountFor(world: World, storeId: WireId, user?: StoredUser): Discounted {
  const customer = customerIn(world, storeId, user?.id)
  return { discount_percentage: customer && discountPercentFor(world, customer) }
}

export const tierOf = (world: World, storeId: WireId, user?: StoredUser) =>
  customerIn(world, storeId, user?.id)?.tier_id ?? undefined

/** Whom the till has named, also where the account is that of somebody who paid by QR for them. */
export const buyerOf = ({ customer_id, guest_id }: StoredOrder) => guest_id ?? customer_id

/** A store's customers as the wire has them: with their account, tier and purchases. */
export function registerOf(world: World, storeId: WireId): Customer[] {
  const accounts = new Map(world.users.map((user) => [user.id, user]))
  const sales = new Map(groupsOf(ordersOf(world, storeId).filter(isSale), buyerOf))
  return customersOf(world, storeId).map((customer) => {
    const { store_id: _, ...stored } = customer
    const account = accounts.get(stored.user_id)
    const tier = world.customerTiers[storeId]?.find(({ id }) => id === stored.tier_id)
    const bought = sales.get(stored.user_id) ?? []
    return {
      ...stored,
      display_name: account?.display_name ?? stored.full_name,
      username: account?.username,
      phone: account?.phone ?? stored.phone,
      email: account?.email ?? stored.email,
      is_phone_verified: stored.is_phone_verified || account?.is_phone_verified,
      tier_name: tier?.name,
      discount_percentage: discountPercentFor(world, customer),
      orders_count: bought.length,
      total_usdt: totalOf(bought),
    }
  })
}
