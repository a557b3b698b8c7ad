import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { OrderItem } from '@/store/orders/orderRecords'
import { cents, sumOf } from '../server/money.ts'
import { storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import type { StoredOrder } from './storedOrder.ts'

function percentageOf(world: World, storeId: WireId, userId: string): number {
  const { settings } = storeIn(world, storeId)
  const { by_user, by_role, default: usual } = settings?.seller_commissions ?? {}
  // Staff who have left keep their share of what they sold, also in a later correction.
  const role = world.staff.find(
    ({ store_id, user_id }) => sameId(store_id, storeId) && user_id === userId,
  )?.role
  return toNumber(by_user?.[userId] ?? by_role?.[role ?? ''] ?? usual)
}

/** The percentage that each of a store's staff earns now, by user id. */
export const percentagesOf = (world: World, storeId: WireId): Record<string, number> =>
  Object.fromEntries(
    world.staff
      .filter(({ store_id }) => sameId(store_id, storeId))
      .map(({ user_id }) => [user_id, percentageOf(world, storeId, user_id)]),
  )

/**
 * What the staff earn with a sale: the person who gives a service, not the cashier. If several do,
 * each earns with their own services, and the seller with the rest.
 */
export function staffSharesOf(
  world: World,
  sale: Pick<
    StoredOrder,
    'store_id' | 'served_by' | 'seller_id' | 'total_usdt' | 'items' | 'staff_percentages'
  >,
): Record<string, number> {
  const { store_id, served_by = [], seller_id, total_usdt: total, items } = sale
  const worthOf = (lines: readonly OrderItem[]) =>
    sumOf(lines, ({ price_usdt, quantity }) => toNumber(price_usdt) * toNumber(quantity))
  const given = served_by.flatMap(({ product_id, user_id }) => {
    const lines = items.filter((one) => sameId(one.product_id, product_id))
    const units = sumOf(lines, ({ quantity }) => toNumber(quantity))
    return units > 0 ? { user_id, part: worthOf(lines) / units / (worthOf(items) || 1) } : []
  })
  const attendants = new Set(given.map(({ user_id }) => user_id))
  const [only = seller_id] = attendants
  const parts =
    attendants.size > 1
      ? [...given, { user_id: seller_id, part: 1 - sumOf(given, ({ part }) => part) }]
      : [{ user_id: only, part: 1 }]
  const shares: Record<string, number> = {}
  for (const { user_id, part } of parts) {
    if (!user_id) continue
    const percentage = sale.staff_percentages?.[user_id] ?? percentageOf(world, store_id, user_id)
    const share = (total * part * percentage) / 100
    shares[user_id] = cents((shares[user_id] ?? 0) + share)
  }
  return shares
}

export const staffShareIn = ({ staff_shares = {} }: StoredOrder): number =>
  sumOf(Object.values(staff_shares), (share) => share)
