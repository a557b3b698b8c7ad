import { useEffect, useEffectEvent } from 'react'
import { useTabOwner } from '@/core/session/useSessionRenewal'
import type { WireId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'
import { lastOrder } from './lastOrder'

/** All tabs share one cart, so somebody may be about to pay here for what was ordered in another. */
export function useOrderedElsewhere(
  storeId: WireId,
  onOrdered: (order: Pick<Order, 'invoice_number'>) => void,
): void {
  const owner = useTabOwner()
  const hear = useEffectEvent(onOrdered)
  useEffect(() => lastOrder(storeId).follow((order) => hear(order)), [storeId, owner])
}
