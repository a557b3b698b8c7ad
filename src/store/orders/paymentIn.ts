import type { Order, OrderPayment } from './orderRecords'

export type Paid = Partial<Pick<Order, 'payment_method'>>

/** How an order is paid; null for one whose payment was made outside the methods. */
export const paymentIn = ({ payment_method: paid }: Paid): OrderPayment | null =>
  typeof paid === 'object' ? paid : null

export const sourceOf = (order: Paid) => paymentIn(order)?.source
