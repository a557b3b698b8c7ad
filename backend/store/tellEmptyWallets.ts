import { formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { BackendCore } from '../server/backend.ts'
import { noteSettled } from '../shell/inbox.ts'
import { isSetUp, offersDelivery, owedToDrivers } from './delivery.ts'
import { accountOf } from './storeMoney.ts'
import { tellOwners } from './tellOwners.ts'

/**
 * Each delivery is paid out of its store's wallet. Once that is empty, customers read that there is none, and
 * its owners would learn it from fewer sales.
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
          // Each of their drivers would be refused, and their buyers wait.
          left < 0 && 'Tampoco alcanza para los pedidos que esperan transportista.',
        ],
        metadata: { url: paths.storeWallet(store.slug) },
        waiting,
      })
    }
  }
}
