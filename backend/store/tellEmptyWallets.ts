import { formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { BackendCore } from '../server/backend.ts'
import { noteSettled } from '../shell/inbox.ts'
import { isSetUp, offersDelivery, owedToDrivers } from './delivery.ts'
import { accountOf } from './storeMoney.ts'
import { tellOwners } from './tellOwners.ts'

/**
 * Tells owners when their store's wallet can't pay for deliveries any more: from then on, the shop
 * offers none.
 */
export function tellEmptyWallets(backend: BackendCore): void {
  const { world } = backend
  for (const store of world.stores.filter((one) => isSetUp(world, one))) {
    const account = accountOf(world, store.id)
    const waiting = `no-delivery:${store.id}`
    if (offersDelivery(world, store)) {
      account.paysDrivers = true
      noteSettled(backend, waiting)
    } else if (account.paysDrivers) {
      account.paysDrivers = false
      const left = account.balance - owedToDrivers(world, store.id)
      tellOwners(backend, store, {
        title: `Tus clientes ya no pueden pedir delivery en ${store.name}`,
        content: [
          `Cada entrega se paga de la billetera de la tienda, y le quedan ${formatFires(Math.max(0, left))}. Recárgala para que vuelvan a pedirlo.`,
          // Below zero, the open deliveries can't be paid either, and every driver who takes one is
          // refused.
          left < 0 && 'Tampoco alcanza para los pedidos que esperan transportista.',
        ],
        metadata: { url: paths.storeWallet(store.slug) },
        waiting,
      })
    }
  }
}
