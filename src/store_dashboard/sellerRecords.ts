/*
 * Describes what a field seller's screens send and receive: clients, commissions and orders.
 * Requests have definite fields, while most fields of the answers may be missing or null, so the
 * screens must supply their own defaults.
 */
import type { WireId, WireNumber } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'

export interface OfflineClientRequest {
  phone: string
  store_name: string
  contact_name: string
  location: { address?: string; maps_url?: string }
  notes: string
  photo_url: string
}

/** A shop without an account of its own, for which a field seller takes orders. */
export type OfflineClient = {
  /**
   * Derived from the request, so a new field there appears here as well, optional and nullable.
   */
  [Field in keyof OfflineClientRequest]?: OfflineClientRequest[Field] | null
} & {
  id: WireId
  phone_normalized?: string | null
  order_count?: WireNumber
  total_orders_usdt?: WireNumber
}

export interface SellerCommissionSummary {
  total_commission_fires?: WireNumber
  total_commission_usdt?: WireNumber
  total_orders?: WireNumber
  paid_orders?: WireNumber
  top_clients?: {
    id: WireId
    store_name?: string | null
    order_count?: WireNumber
    total_usdt?: WireNumber
  }[]
}

/**
 * A line has only a product and a quantity, with no place for chosen options.
 */
export interface SellerOrderRequest {
  offline_client_id: WireId
  items: { product_id: WireId; quantity: number }[]
  type: 'pickup'
  notes?: string
}

export interface SellerOrderAnswer {
  order?: Pick<Order, 'total_usdt'>
}
