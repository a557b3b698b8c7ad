import { sameId } from '@/core/wire'
import type { Backend } from '../server/backend.ts'
import { soldProductIn, storeIn } from '../server/stores.ts'
import { deliver } from '../shell/inbox.ts'
import type { StoredOrder } from './storedOrder.ts'

/** Somebody else to whom a sold thing belongs settles with the store, and sees none of its screens. */
export function tellJointOwners(
  backend: Pick<Backend, 'world' | 'emit'>,
  { store_id, items }: StoredOrder,
): void {
  const store = storeIn(backend.world, store_id)
  const ownersOf = ({ product_id }: StoredOrder['items'][number]) =>
    soldProductIn(store, product_id)?.conjunto_users ?? []
  for (const id of new Set(items.flatMap((item) => ownersOf(item).map((owner) => owner.id)))) {
    const theirs = items.filter((item) => ownersOf(item).some((owner) => sameId(owner.id, id)))
    deliver(backend, String(id), {
      title: `${store.name} vendió un producto tuyo`,
      content: [
        ...theirs.map(({ quantity, product_name }) => `• ${quantity} × ${product_name}`),
        'Coordina con la tienda.',
      ].join('\n'),
      category: 'commerce',
      message_type: 'producto conjunto',
    })
  }
}
