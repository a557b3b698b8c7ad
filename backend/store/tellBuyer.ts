import { formatFires, formatInvoiceNumber, formatUsd } from '@/core/format'
import type { OrderStatus } from '@/store/orders/orderRecords'
import { refundAdvice } from '@/store/orders/paymentsDue'
import type { Backend } from '../server/backend.ts'
import { deliver } from '../shell/inbox.ts'
import type { StoredOrder } from './storedOrder.ts'

const NEWS: Partial<Record<OrderStatus, (store: string) => string>> = {
  confirmed: (store) => `${store} aceptó tu pedido`,
  ready: (store) => `Tu pedido de ${store} está listo`,
  cancelled: (store) => `${store} canceló tu pedido`,
}

const APPOINTMENT_TIME = {
  timeZone: 'America/Caracas',
  dateStyle: 'long',
  timeStyle: 'short',
} as const

/** Whoever ordered from home sees nothing of the counter: what matters there reaches their inbox. */
export function tellBuyer(backend: Backend, order: StoredOrder, status: OrderStatus): void {
  const { customer_id, invoice, invoice_number, total_usdt, fires_paid } = order
  const title = NEWS[status]?.(invoice.store_name ?? 'La tienda')
  if (!customer_id || !title) return
  const appointments = backend.world.appointments
    .filter(({ order_id }) => order_id === order.id)
    .map(({ start_at }) => new Date(start_at).toLocaleString('es-VE', APPOINTMENT_TIME))
  const ended = [
    ...appointments.map((time) => `Ya no tienes la cita del ${time}.`),
    fires_paid?.amount ? `Te devolvimos ${formatFires(fires_paid.amount)}.` : '',
    refundAdvice(order),
  ]
  deliver(backend, customer_id, {
    title,
    content: [
      `Pedido #${formatInvoiceNumber(invoice_number)} · ${formatUsd(total_usdt)}`,
      ...(status === 'cancelled' ? ended.filter(Boolean) : []),
    ].join('\n'),
    category: 'commerce',
    message_type: 'pedido',
  })
}
