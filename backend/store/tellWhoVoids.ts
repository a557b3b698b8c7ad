import { formatInvoiceNumber } from '@/core/format'
import { paths } from '@/core/links/paths'
import { sameId } from '@/core/wire'
import { isCancelled } from '@/store/orders/orderStatus'
import { hasDocumentsManage } from '@/store/people/staffRights'
import type { Backend } from '../server/backend.ts'
import { storeIn } from '../server/stores.ts'
import { deliver } from '../shell/inbox.ts'
import type { StoredOrder } from './storedOrder.ts'

/**
 * Of an invoice that a cashier has charged anew and may not void: both count until somebody does, and the
 * drawer seems to lack the money of one.
 */
export function tellWhoVoids(
  backend: Pick<Backend, 'world' | 'emit'>,
  before: StoredOrder,
  next: StoredOrder,
): void {
  const { world } = backend
  const { store_id, seller_id } = next
  const mayVoid = world.staff
    .filter((one) => one.is_active && sameId(one.store_id, store_id) && hasDocumentsManage(one))
    .map(({ user_id }) => user_id)
  if (isCancelled(before.status) || mayVoid.some((id) => id === seller_id)) return
  const [old, sold] = [before, next].map((one) => `#${formatInvoiceNumber(one.invoice_number)}`)
  const { slug, name } = storeIn(world, store_id)
  const seems =
    next.payment_status === 'paid'
      ? 'parece que falta dinero en la caja'
      : 'tu cliente parece deber las dos'
  for (const id of mayVoid) {
    deliver(backend, id, {
      title: `Anula la factura ${old} de ${name}`,
      content: `${next.invoice.seller?.name ?? 'La caja'} facturó la ${sold}, que la corrige, y no puede anularla. Hasta entonces cuentan las dos: ${seems}. La encuentras en «Pedidos», en el panel de tu tienda.`,
      category: 'commerce',
      message_type: 'factura por anular',
      waiting: before.id,
      metadata: { url: paths.dashboard(slug, 'orders') },
    })
  }
}
