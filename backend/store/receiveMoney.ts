import { toNumber } from '@/core/numbers'
import { restWithGoods } from '@/store/orders/debts'
import type { OrderStatus } from '@/store/orders/orderRecords'
import { soldCvsOf } from '../documents/cvs.ts'
import { documentFilesOf } from '../documents/documents.ts'
import type { BackendCore } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { storeIn } from '../server/stores.ts'
import { deliver } from '../shell/inbox.ts'
import { offerToDrivers } from '../transport/callDrivers.ts'
import { announce } from './announce.ts'
import { hasMoney, markPaid } from './orderPayment.ts'
import { isAtTheTill, statusAtTheTill, type StoredOrder } from './storedOrder.ts'
import { tellJointOwners } from './tellJointOwners.ts'
import { tellWhoVoids } from './tellWhoVoids.ts'

/**
 * Marks an order as paid when its money comes. It may refuse, so it is called before the order
 * changes in any other way.
 */
export function receiveMoney(backend: BackendCore, order: StoredOrder): void {
  if (order.payment_status === 'paid') return
  markPaid(backend, order)
  tellJointOwners(backend, order, 'sold')
  // A sale by QR only waited to be paid.
  if (isAtTheTill(order.payment_method)) {
    if (order.status === 'pending') {
      order.status = statusAtTheTill(storeIn(backend.world, order.store_id), order)
    }
    offerToDrivers(backend, order)
  }
  if (order.payment_method.source === 'pos_qr') tellWhoVoids(backend, order)
  announce(backend, 'store:order-paid', order)
  sendPaidPapers(backend, order)
}

/** Sends the letters and CVs of an order that has just been paid. */
export function sendPaidPapers(backend: BackendCore, order: StoredOrder): void {
  sendPapers(backend, order, [
    ...documentFilesOf(backend.world, order.id),
    ...soldCvsOf(backend.world, order),
  ])
}

/**
 * Books the money that comes with an order's next step. With the goods comes the rest that earlier
 * part payments left: the person who handed them over was told to ask for it.
 */
export function receiveWith(backend: BackendCore, order: StoredOrder, status: OrderStatus): void {
  const { payment_method: paid } = order
  const rest = status === 'completed' ? restWithGoods(order) : 0
  if (rest > 0) paid.cash_usdt = cents(toNumber(paid.cash_usdt) + rest)
  if (hasMoney(order, status)) receiveMoney(backend, order)
}

/** Sends papers by message, as their buyer no longer looks at the invoice that lists them. */
export function sendPapers(
  backend: BackendCore,
  order: StoredOrder,
  papers: { name?: string | null; pdf_url?: string | null }[],
  title = 'Tu documento está listo',
): void {
  if (!order.customer_id) return
  for (const { name, pdf_url } of papers) {
    deliver(backend, order.customer_id, {
      title,
      content: `${name}, de ${order.invoice.store_name}.`,
      category: 'commerce',
      message_type: 'documento',
      metadata: { type: 'document_ready', pdf_url: pdf_url! },
    })
  }
}
