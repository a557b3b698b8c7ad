/*
 * Maps order statuses to the board's columns, for sorting cards and for dropping them.
 */
import type { Order, OrderStatus } from '@/store/orders/orderRecords'

export interface KitchenColumn {
  /**
   * Also identifies the column under a dropped card, so titles must differ.
   */
  title: string
  holds: readonly OrderStatus[]
  /** The status of an order whose card is dropped here. */
  target: OrderStatus
}

export const PENDING: KitchenColumn = {
  title: 'Pendientes',
  holds: ['pending', 'confirmed'],
  target: 'confirmed',
}
export const PREPARING: KitchenColumn = {
  title: 'Preparando',
  holds: ['preparing'],
  target: 'preparing',
}
const READY: KitchenColumn = { title: 'Listos', holds: ['ready'], target: 'ready' }
/**
 * From left to right on the board.
 */
export const COLUMNS = [PENDING, PREPARING, READY]

export const ordersIn = ({ holds }: KitchenColumn, orders: readonly Order[]): Order[] =>
  orders.filter(({ status }) => holds.includes(status))
