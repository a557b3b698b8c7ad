import { formatFires, formatInvoiceNumber } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { BackendCore } from '../server/backend.ts'
import { storeIn } from '../server/stores.ts'
import type { StoredUser } from '../server/world.ts'
import { deliver } from '../shell/inbox.ts'
import type { StoredOrder } from './storedOrder.ts'

/** Tells somebody of Fires that a store has paid them: otherwise only their wallet shows it. */
export function tellPaid(
  backend: BackendCore,
  { id }: StoredUser,
  amount: number,
  why: string,
): void {
  deliver(backend, id, {
    title: `Recibiste ${formatFires(amount)}`,
    content: `${why}. Ya están en tu billetera.`,
    category: 'commerce',
    message_type: 'fuegos recibidos',
    metadata: { url: paths.wallet({ tab: 'fires' }) },
  })
}

/**
 * Tells a customer that their Fires paid at the counter: staff enter the name there, and may pick
 * the wrong one.
 */
export function tellCharged(backend: BackendCore, order: StoredOrder): void {
  const { store_id, invoice_number, fires_paid, seller_id } = order
  if (!fires_paid?.amount || fires_paid.user_id === seller_id) return
  const { name, slug } = storeIn(backend.world, store_id)
  deliver(backend, fires_paid.user_id, {
    title: `Pagaste ${formatFires(fires_paid.amount)} en ${name}`,
    content: `Factura #${formatInvoiceNumber(invoice_number)}. Si no fuiste tú, pide a la tienda que la anule, y vuelven tus Fuegos.`,
    category: 'commerce',
    message_type: 'fuegos pagados',
    metadata: { url: paths.invoice(slug, invoice_number) },
  })
}
