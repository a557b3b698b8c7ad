import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'
import { present, like, asNumber, record, wireRecord } from '@/core/kept'
import { timedDraft } from '@/core/session/timedDraft'
import type { WireId } from '@/core/wire'
import { type KnownRates } from '@/store/money/rates'
import type { Order } from '@/store/orders/orderRecords'
import type { Charge } from '../checkout/charge'
import { keptSale } from '../sale/keptSale'
import { type Counter, isNextOrder, type Sale } from '../sale/sale'

/**
 * The change of the last sale. It is counted out while the next customer already waits, so it
 * is shown until their order begins.
 */
interface ChangeDue extends Pick<Charge, 'change' | 'rates'> {
  left: Sale
  sale: Order
}

/** Without an amount there is no change to give. */
export const keptChange = record<ChangeDue>({
  change: asNumber,
  rates: like<KnownRates>({ bs: null, fires: null }),
  left: keptSale,
  sale: wireRecord<Order>({ id: present }),
})

/** Shown for half an hour: by then the customer has the change, or has left. */
const COUNTED_MS = 30 * 60_000
/** Survives a reload: change is often sent by a bank's application, and a cheap phone drops the page then. */
const changeAt = (storeId: WireId) =>
  timedDraft(`change:${storeId}`, keptChange, COUNTED_MS, 'session')

/** The sale that was charged last, with the change that its customer still gets. */
export function useLastSale(storeId: WireId, counter: Counter) {
  const [changeDue, setChangeDue] = useState(() => changeAt(storeId).read())
  const [lastSale, setLastSale] = useState(changeDue?.sale)
  useEffect(() => changeAt(storeId).write(changeDue), [storeId, changeDue])
  const onOrder = useEffectEvent(() => {
    if (changeDue && isNextOrder(changeDue.left, counter.sale())) setChangeDue(null)
  })
  useEffect(() => counter.watch(() => onOrder()), [counter])
  const table = useSyncExternalStore(counter.watch, () => counter.sale().table_label)
  return {
    lastSale,
    /** Null at any other table, whose customers would get the change. */
    changeDue: changeDue?.left.table_label === table ? changeDue : null,
    noteSale: (sale: Order, { change, rates }: Charge, isNextWaiting: boolean) => {
      setLastSale(sale)
      const isDue = change > 0 && !isNextWaiting
      setChangeDue(isDue ? { change, rates, left: counter.sale(), sale } : null)
    },
  }
}
