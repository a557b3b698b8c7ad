import { randomUUID } from 'node:crypto'
import { toNumber } from '@/core/numbers'
import type { QrPaymentSession } from '@/store/orders/orderRecords'
import type { Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { receiveMoney } from '../store/receiveMoney.ts'
import { register } from '../store/register.ts'
import { orderIn } from '../store/sales.ts'
import { staffSharesOf } from '../store/staffShares.ts'
import type { StoredOrder } from '../store/storedOrder.ts'
import { takeSale } from '../store/storeMoney.ts'
import { tellOfPayment } from '../transport/tellOfTrips.ts'
import {
  type Bill,
  collect,
  hasExpired,
  isDue,
  isPayer,
  payerOf,
  seededExpiry,
} from '../wallet/bills.ts'

interface OrderBill extends Bill {
  order_id: string
}

export interface FiresPaymentsState {
  /** Newest last. */
  orderBills: OrderBill[]
}

declare module '../server/world.ts' {
  interface World extends FiresPaymentsState {}
}

const QR_SECONDS = 15 * 60

export const firesPaymentsState = (): FiresPaymentsState => ({
  orderBills: [
    {
      id: 'qr-espiga',
      order_id: 'espiga-order-qr',
      total_fires: 210,
      expires_at: seededExpiry(),
      payer_id: null,
    },
  ],
})

function toSession(world: World, bill: OrderBill): QrPaymentSession {
  const order = orderIn(world, bill.order_id)
  const store = storeIn(world, order.store_id)
  return {
    qr_session_id: bill.id,
    store_id: store.id,
    store_slug: store.slug,
    store_name: store.name,
    total_fires: bill.total_fires,
    qr_expires_at: new Date(bill.expires_at).toISOString(),
    is_expired: hasExpired(bill) || order.status === 'cancelled' || order.status === 'void',
    payment_status: order.payment_status,
    invoice_number: order.invoice_number,
  }
}

/**
 * Takes the delivery out of a sale by QR: the link asks only for the goods, and the driver charges
 * the rest.
 */
function leaveDeliveryToDriver(world: World, order: StoredOrder): void {
  const { rates, invoice } = order
  const fee = toNumber(invoice.delivery_fee_usdt)
  if (fee === 0) return
  order.total_usdt = cents(order.total_usdt - fee)
  order.total_bsv = cents(order.total_usdt * rates.bs)
  invoice.total_usdt = order.total_usdt
  order.staff_shares = staffSharesOf(world, order)
}

/** Payments in Fires that a store asks for, and that a customer makes by a link. */
export const firesPayments: Family = {
  state: firesPaymentsState,
  routes(router, backend) {
    const { world } = backend
    const orderBill = (id: string) =>
      world.orderBills.find((bill) => bill.id === id) ?? refuse(404, 'Pago QR no encontrado')

    // A second call for the same order extends its link, so that the one on the screen stays valid.
    router.post('/store/order/qr/start', (req, res) => {
      const { order_id, total_fires, expires_in_seconds = QR_SECONDS } = req.body
      const order = orderIn(world, order_id)
      backend.staffOf(req, order.store_id)
      if (order.payment_status === 'paid') return refuse(409, 'Este pedido ya está pagado')
      // On any other order, an announced payment would count as well, and be given back as change.
      if (order.payment_method.source !== 'pos_qr') {
        return refuse(409, 'Solo una venta por QR se paga así')
      }
      if (!(Number(total_fires) > 0)) return refuse(400, 'Monto inválido')
      let bill = world.orderBills.find((known) => known.order_id === order.id)
      if (!bill) {
        bill = {
          id: randomUUID(),
          order_id: order.id,
          total_fires: 0,
          expires_at: 0,
          payer_id: null,
        }
        world.orderBills.push(bill)
      }
      bill.total_fires = cents(Number(total_fires))
      bill.expires_at = Math.max(bill.expires_at, Date.now()) + expires_in_seconds * 1000
      const { qr_session_id, qr_expires_at } = toSession(world, bill)
      res.json({
        qr_session_id,
        qr_expires_at,
        total_fires: bill.total_fires,
      } satisfies Partial<QrPaymentSession>)
    })

    router.get('/store/order/qr/latest', (req, res) => {
      const pending = world.orderBills
        .map((bill) => toSession(world, bill))
        .findLast(
          ({ store_slug, payment_status, is_expired }) =>
            store_slug === req.query.storeSlug && payment_status === 'unpaid' && !is_expired,
        )
      res.json(pending ?? null)
    })

    router.get('/store/order/qr/:id', (req, res) => {
      const bill = orderBill(req.params.id)
      res.json({
        ...toSession(world, bill),
        is_payer: isPayer(backend, req, bill),
      } satisfies QrPaymentSession)
    })

    router.post('/store/order/qr/:id/pay', (req, res) => {
      const bill = orderBill(req.params.id)
      const order = orderIn(world, bill.order_id)
      const { store_id, store_name, invoice_number, is_expired } = toSession(world, bill)
      const payer = payerOf(backend, req)
      if (!bill.payer_id && (is_expired || order.payment_status === 'paid')) {
        return refuse(409, 'Este pedido ya no espera un pago')
      }
      if (isDue(bill, payer)) {
        collect(world, payer, bill, `Compra en ${store_name}`)
        takeSale(world, order, bill.total_fires)
        leaveDeliveryToDriver(world, order)
        receiveMoney(backend, order)
        order.fires_paid = { user_id: payer.id, amount: bill.total_fires }
        order.payment_method = { ...order.payment_method, fires: bill.total_fires }
        // The driver of the order that this sale corrects waits for the payment.
        tellOfPayment(backend, order, payer)
        // The payer becomes the buyer, as the invoice opens for them next.
        if (!order.customer_id) {
          order.customer_id = payer.id
          register(world, store_id, payer)
        }
      }
      res.json({ store_id, invoice_number } satisfies Partial<QrPaymentSession>)
    })

    // For trying out the till without a customer: no Fires are moved. No screen calls it.
    router.post('/local/qr/:id/paid', (req, res) => {
      const bill = orderBill(req.params.id)
      const order = orderIn(world, bill.order_id)
      receiveMoney(backend, order)
      order.payment_method = { ...order.payment_method, fires: bill.total_fires }
      res.json(toSession(world, bill))
    })
  },
}
