import { paths } from '@/core/links/paths'
import type { WireId } from '@/core/wire'
import type { OrderStatus } from '@/store/orders/orderRecords'
import { isRestaurant } from '@/store/storeTraits'
import type { BackendCore } from '../server/backend.ts'
import { atTheDeskOf, storeIn } from '../server/stores.ts'
import type { StoredUser } from '../server/world.ts'
import { deliver, type NewMessage } from '../shell/inbox.ts'
import { correctionOf } from './corrections.ts'
import { itemName } from './itemName.ts'
import { isAtTheTill, type StoredOrder } from './storedOrder.ts'

/** Tells whoever runs a store's order desk, and leads them there. */
export function tellDesk(
  backend: BackendCore,
  storeId: WireId,
  { metadata, ...news }: NewMessage,
  /** Those who know, as they did it. */
  except: readonly (string | null | undefined)[] = [],
): void {
  const { world } = backend
  const url = paths.dashboard(storeIn(world, storeId).slug, 'orders')
  for (const id of atTheDeskOf(world, storeId)) {
    if (except.includes(id)) continue
    deliver(backend, id, { category: 'commerce', ...news, metadata: { url, ...metadata } })
  }
}

const IN_HAND: OrderStatus[] = ['confirmed', 'preparing', 'ready']

/** Of an order that one of them has cancelled: somebody may be baking it. A restaurant's kitchen sees that by itself. */
export function tellColleagues(
  backend: BackendCore,
  order: StoredOrder,
  before: OrderStatus,
  by: StoredUser,
): void {
  const { store_id, invoice_number, invoice, items } = order
  if (!IN_HAND.includes(before) || correctionOf(backend.world, order)) return
  if (isRestaurant(storeIn(backend.world, store_id))) return
  const news = {
    title: `${by.display_name} canceló el pedido #${invoice_number} de ${invoice.store_name}`,
    content: items.map((item) => `• ${item.quantity} × ${itemName(item)}`),
    message_type: 'pedido',
    metadata: { invoice_number },
  }
  // Its buyer, and whoever took it down in the field, read of it as such.
  const seller = isAtTheTill(order.payment_method) ? null : order.seller_id
  tellDesk(backend, store_id, news, [by.id, order.customer_id, seller])
}
