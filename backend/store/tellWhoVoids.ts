import { formatInvoiceNumber } from '@/core/format'
import { paths } from '@/core/links/paths'
import { hasEnded, isCancelled } from '@/store/orders/orderStatus'
import { hasDocumentsManage, hasPosAccess, isAtTheDesk } from '@/store/people/staffRights'
import type { BackendCore } from '../server/backend.ts'
import { staffIn, storeIn } from '../server/stores.ts'
import { deliver } from '../shell/inbox.ts'
import { correctedOrder, toVoid } from './corrections.ts'
import { isAccepted, isAtTheTill, type StoredOrder } from './storedOrder.ts'

/** Whether the order desk can cancel an order: it must be open, and not paid at the till. */
const isCancelledAtTheDesk = ({ status, payment_status, payment_method }: StoredOrder) =>
  !hasEnded(status) && !(payment_status === 'paid' && isAtTheTill(payment_method))

/**
 * Asks the staff who may to void an invoice that a cashier without that right has corrected. Until
 * then both count, and money seems to be missing from the drawer.
 */
export function tellWhoVoids(backend: BackendCore, next: StoredOrder): void {
  const { world } = backend
  const before = correctedOrder(world, next)
  // A sale by QR counts only once it is paid, which may never happen.
  if (!before || isCancelled(before.status) || !isAccepted(next)) return
  const staff = staffIn(world, next.store_id)
  const seller = staff.find(({ user_id }) => user_id === next.seller_id)
  if (hasDocumentsManage(seller) || (isCancelledAtTheDesk(before) && isAtTheDesk(seller))) return
  const [old, sold] = [before, next].map((one) => `#${formatInvoiceNumber(one.invoice_number)}`)
  const { slug, name } = storeIn(world, next.store_id)
  const seems =
    next.payment_status === 'paid'
      ? 'parece que falta dinero en la caja'
      : 'tu cliente parece deber las dos'
  for (const member of staff.filter(hasDocumentsManage)) {
    const isAtDesk = isAtTheDesk(member)
    // A cashier may have the right to void invoices without access to the desk.
    if (!isAtDesk && !hasPosAccess(member)) continue
    const [place, metadata] = isAtDesk
      ? [
          '«Pedidos», en el panel de tu tienda',
          { url: paths.dashboard(slug, 'orders'), invoice_number: before.invoice_number },
        ]
      : ['«Ver facturas recientes», en la caja', { url: paths.pos(slug) }]
    deliver(backend, member.user_id, {
      title: `¿Anular la factura ${old} de ${name}?`,
      content: `${next.invoice.seller?.name ?? 'La caja'} facturó la ${sold}, que la corrige, y no puede anularla. Si la reemplaza, anúlala: hasta entonces cuentan las dos, y ${seems}. La encuentras en ${place}.`,
      category: 'commerce',
      message_type: 'factura por anular',
      waiting: toVoid(before),
      metadata,
    })
  }
}
