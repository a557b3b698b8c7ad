import { useEffect, useEffectEvent } from 'react'
import { tabUserId } from '@/core/session/storedSession'
import { writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'
import { orderAt } from './purchase'

const KEY = 'tq_ordered_v1'

type Ordered = Pick<Order, 'store_id' | 'invoice_number'>
interface Note {
  by: string | null
  orders: Ordered[]
}

/** Tells this person's other tabs what they ordered, then takes the note away again. */
export function tellOrdered(orders: Order[]): void {
  const ordered = orders.map(({ store_id, invoice_number }) => ({ store_id, invoice_number }))
  writeStored(KEY, { by: tabUserId(), orders: ordered } satisfies Note)
  writeStored(KEY, null)
}

/** All tabs share one cart, so somebody may be about to pay here for what was ordered in another. */
export function useOrderedElsewhere(storeId: WireId, onOrdered: (order: Ordered) => void): void {
  const hear = useEffectEvent(({ key, newValue }: StorageEvent) => {
    if (key !== KEY || !newValue) return
    const { by, orders } = JSON.parse(newValue) as Note
    const order = by === tabUserId() && orderAt(orders, storeId)
    if (order) onOrdered(order)
  })
  useEffect(() => {
    const listen = (event: StorageEvent) => hear(event)
    window.addEventListener('storage', listen)
    return () => window.removeEventListener('storage', listen)
  }, [])
}
