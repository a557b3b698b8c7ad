import { useState } from 'react'
import { rowsOf, asNumber, or, readKept, record, asText, asId } from '@/core/kept'
import { useAuth } from '@/core/session/session'
import { writeStored } from '@/core/storage'
import { sameId, type WireId } from '@/core/wire'

/** An order that was placed in this browser, until its notice is closed or has become old news. */
export interface PlacedOrder {
  storeId: WireId
  invoiceNumber: number
  /** None for a guest, who has no other way to it: the notice stays when they sign in. */
  customerId: string | null
  placedAt?: number
}

const KEY = 'tq_placed_orders_v1'
const placedOrder = record<PlacedOrder>({
  storeId: asId,
  invoiceNumber: asNumber,
  customerId: or(asText, null),
})

/** By then a customer has read in the inbox how it went on, and finds it in the profile. */
const IS_NEWS_MS = 86_400_000

function readPlaced(): PlacedOrder[] {
  const isNews = ({ customerId, placedAt = 0 }: PlacedOrder) =>
    customerId === null || Date.now() - placedAt < IS_NEWS_MS
  return (readKept(KEY, rowsOf(placedOrder)) ?? []).filter(isNews)
}

/** The order at a store whose notice is still open: the newest first, then a guest's earlier ones. */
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
        // A customer finds the earlier ones in their profile.
        ...without(invoiceNumber, latest).filter((one) => !isHere(one) || one.customerId === null),
      ]),
    close: () => change((latest) => without(order?.invoiceNumber, latest)),
  }
}
