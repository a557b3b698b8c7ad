import type {
  StoreDeliveryOrder,
  TransportLocation,
  TransportRequest,
  TransportStatus,
} from '../records'

export const deliveryPlaceOf = ({ delivery_info: told }: StoreDeliveryOrder): TransportLocation =>
  typeof told === 'string' ? { address: told } : (told ?? {})

/** An order in the shape of a request, to be shown on the map. */
export function storeOrderAsRequest(order: StoreDeliveryOrder): TransportRequest {
  const store = typeof order.store_location === 'object' ? order.store_location : null
  return {
    id: `order_${order.id}`,
    kind: 'delivery',
    // No request has this status, so no step is offered for it.
    status: 'pending' as TransportStatus,
    requester_user_id: '',
    scheduled_at: order.scheduled_at,
    created_at: order.created_at,
    store_name: order.store_name,
    fare_usdt: order.delivery_fee_usdt,
    pricing_snapshot: { driver_payout_usdt: order.delivery_fee_usdt },
    from_location: { ...store, label: store?.label || order.store_name || 'Origen' },
    to_location: deliveryPlaceOf(order),
  }
}

/** The orders without a delivery in the list. The others are shown as that delivery. */
export function uncarriedOrders(orders: StoreDeliveryOrder[], deliveries: TransportRequest[]) {
  const carried = new Set(
    // After a cancelled delivery, its order waits for a driver again.
    deliveries.filter(({ status }) => status !== 'cancelled').map(({ order_id }) => order_id),
  )
  return orders.filter(({ id }) => !carried.has(id))
}
