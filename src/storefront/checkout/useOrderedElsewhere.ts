import { useEffect, useEffectEvent } from 'react'
import { useTabOwner } from '@/core/session/useSessionRenewal'
import type { WireId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'
import { lastOrder } from './lastOrder'

/** Calls back when another tab has ordered from this store: both share the cart that is being paid here. */
export function useOrderedElsewhere(
  storeId: WireId,
  onOrdered: (order: Pick<Order, 'invoice_number'>) => void,
): void {
  const owner = useTabOwner()
  const hear = useEffectEvent(onOrdered)
  useEffect(() => lastOrder(storeId).follow((order) => hear(order)), [storeId, owner])
}
