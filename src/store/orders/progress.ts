import type { Invoice, OrderStatus } from './orderRecords'

const STEPS: Partial<Record<OrderStatus, string>> = {
  pending: 'La tienda aún no ha aceptado este pedido',
  confirmed: 'La tienda aceptó este pedido',
  preparing: 'La tienda aceptó este pedido',
  ready: 'Este pedido está listo',
}

const ON_THE_ROAD: Partial<Record<string, string>> = {
  picked_up: 'Este pedido va en camino',
  delivered_pending: 'Este pedido llegó',
}

/** An order's progress, for its buyer. The driver's photos tell more than the kitchen's last "listo". */
export function stepOf(invoice: Invoice): string | undefined {
  const { status, transport_status, pickup_photo_url, delivery_photo_url } = invoice
  // Stores often complete an order as they hand it to the driver, while its buyer still waits.
  if (status === 'completed') return ON_THE_ROAD[transport_status ?? '']
  const step = status && STEPS[status]
  if (!step || status === 'pending') return step
  if (delivery_photo_url) return ON_THE_ROAD.delivered_pending
  return pickup_photo_url ? ON_THE_ROAD.picked_up : step
}
