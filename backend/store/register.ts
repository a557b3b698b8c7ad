import { randomUUID } from 'node:crypto'
import { groupsOf } from '@/core/groups'
import { sameId, type WireId } from '@/core/wire'
import type { Discounted } from '@/store/money/discount'
import { isSale } from '@/store/orders/orderStatus'
import type { Customer } from '@/store/people/customers'
import { ofStore } from '../server/stores.ts'
import type { StoredUser, World } from '../server/world.ts'
import type { StoredCustomer } from '../store_finance/customerSeed.ts'
import { ordersOf, totalOf } from './sales.ts'
import type { StoredOrder } from './storedOrder.ts'

export const customersOf = ({ storeCustomers }: World, storeId: WireId) =>
  ofStore(storeCustomers, storeId)

export const customerIn = (world: World, storeId: WireId, userId?: WireId | null) =>
  customersOf(world, storeId).find(
    ({ user_id, entered_as }) => sameId(user_id, userId) || sameId(entered_as, userId),
  )

/**
 * A user's entry in a store's register: their own, or the one that staff had made for the same
 * phone before the user had an account. That one may hold a promised discount.
 */
function entryOf(world: World, storeId: WireId, user?: StoredUser): StoredCustomer | undefined {
  if (!user) return undefined
  const isTheirs = ({ user_id, phone }: StoredCustomer) =>
    phone === user.phone && !world.users.some(({ id }) => id === user_id)
  return (
    customerIn(world, storeId, user.id) ??
    (user.phone && user.is_phone_verified ? customersOf(world, storeId).find(isTheirs) : undefined)
  )
}

/** Makes a user who buys with their account a customer of the store. */
export function register(world: World, store_id: WireId, user: StoredUser): void {
  const known = entryOf(world, store_id, user)
  if (!known) {
    world.storeCustomers.push({ id: randomUUID(), store_id, user_id: user.id, source: 'user' })
  }
  if (!known || known.user_id === user.id) return
  for (const order of ordersOf(world, store_id)) {
    if (order.guest_id === known.user_id) order.guest_id = user.id
  }
  known.entered_as = known.user_id
  known.user_id = user.id
}

/** A customer's own discount, else that of their tier, in percent. */
export const discountPercentFor = (
  { customerTiers }: World,
  { store_id, tier_id, discount_override_percentage }: StoredCustomer,
) =>
  discount_override_percentage ??
  customerTiers[store_id]?.find(({ id }) => id === tier_id)?.discount_percentage

export function discountFor(world: World, storeId: WireId, user?: StoredUser): Discounted {
  const customer = entryOf(world, storeId, user)
  return { discount_percentage: customer && discountPercentFor(world, customer) }
}

export const tierOf = (world: World, storeId: WireId, user?: StoredUser) =>
  entryOf(world, storeId, user)?.tier_id ?? undefined

/** The customer whom the till has named, even if somebody else has paid by QR for them. */
export const buyerIdOf = ({ customer_id, guest_id }: StoredOrder) => guest_id ?? customer_id

/** A store's customers as the wire has them: with their account, tier and purchases. */
export function registerOf(world: World, storeId: WireId): Customer[] {
  const accounts = new Map(world.users.map((user) => [user.id, user]))
  const sales = new Map(groupsOf(ordersOf(world, storeId).filter(isSale), buyerIdOf))
  return customersOf(world, storeId).map((customer) => {
    const { store_id: _, entered_as: __, ...stored } = customer
    const account = accounts.get(stored.user_id)
    const tier = world.customerTiers[storeId]?.find(({ id }) => id === stored.tier_id)
    const bought = sales.get(stored.user_id) ?? []
    return {
      ...stored,
      display_name: stored.full_name ?? account?.display_name,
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
