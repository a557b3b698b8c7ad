import { useState } from 'react'
import { rowsOf, asNumber, or, readKept, record, asText, asId } from '@/core/kept'
import { useAuth } from '@/core/session/session'
import { writeStored } from '@/core/storage'
import { sameId, type WireId } from '@/core/wire'

/** An order that was placed in this browser. It is kept until its notice is closed, or is a day old. */
export interface PlacedOrder {
  storeId: WireId
  invoiceNumber: number
  /** Null for a guest, who has no other way to the order: the notice stays when they sign in. */
  customerId: string | null
  placedAt?: number
}

const KEY = 'tq_placed_orders_v1'
export const placedOrder = record<PlacedOrder>({
  storeId: asId,
  invoiceNumber: asNumber,
  customerId: or(asText, null),
})

/** After a day a customer has read about the order in the inbox, and finds it in the profile. */
const IS_NEWS_MS = 86_400_000

function readPlaced(): PlacedOrder[] {
  const isNews = ({ customerId, placedAt = 0 }: PlacedOrder) =>
    customerId === null || Date.now() - placedAt < IS_NEWS_MS
  return (readKept(KEY, rowsOf(placedOrder)) ?? []).filter(isNews)
}

/** The newest order at a store whose notice is still open; after it come a guest's earlier ones. */
export function usePlacedOrder(storeId: WireId) {
  const customerId = useAuth().user?.id ?? null
  const [placed, setPlaced] = useState(readPlaced)
  const isHere = (one: PlacedOrder) =>
    sameId(one.storeId, storeId) && [null, customerId].includes(one.customerId)
  const order = placed.find(isHere)

  const change = (apply: (latest: PlacedOrder[]) => PlacedOrder[]) => {
    const next = apply(readPlaced())
    writeStored(KEY, next)
    setPlaced(next)
  }
  const without = (invoiceNumber: number | undefined, orders: PlacedOrder[]) =>
    orders.filter((one) => !(isHere(one) && one.invoiceNumber === invoiceNumber))
  return {
    order,
    add: (invoiceNumber: number) =>
      change((latest) => [
        { storeId, invoiceNumber, customerId, placedAt: Date.now() },
        // A customer's earlier orders are in their profile.
        ...without(invoiceNumber, latest).filter((one) => !isHere(one) || one.customerId === null),
      ]),
    close: () => change((latest) => without(order?.invoiceNumber, latest)),
  }
}
