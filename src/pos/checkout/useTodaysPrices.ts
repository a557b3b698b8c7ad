import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { pause } from '@/core/pause'
import { whenIdle } from '@/core/screens/whenIdle'
import type { WireId } from '@/core/wire'
import { paidTermsOf, termsWith } from '@/store/orders/corrections'
import { orderQueries } from '@/store/orders/orderQueries'
import { isCancelled } from '@/store/orders/orderStatus'
import type { Store } from '@/store/records'
import { buyerNow } from '../customers/buyerNow'
import { tillQueries } from '../queries'
import { atTodaysPrices, type PriceChange, subtotalOf } from '../sale/cart'
import { type Counter, discountOf, type Sale, withDiscountOf } from '../sale/sale'

/** How long a press on "Confirmar Pago" still waits for prices that are on their way. */
const PATIENCE_MS = 2000

/** The fee of a delivery that was priced when the order held something else. */
async function feeNow(
  storeId: WireId,
  { cart, delivery, correction }: Sale,
): Promise<number | undefined> {
  if (!delivery) return
  try {
    // Here already, with the dialog in which the delivery was set.
    const { quoteDelivery } = await import('../delivery/quoteDelivery')
    const quote = await quoteDelivery(storeId, subtotalOf(cart), delivery)
    const fee = toNumber(quote?.fare_usdt, delivery.fee)
    const today = { address: delivery.address || delivery.link, fee }
    return termsWith(correction?.terms, today).fee
  } catch (error) {
    logFailure('Delivery de hoy:', error)
  }
}

/** What has come for the invoice that a sale corrects: staff may have entered another part since. */
export async function paidNow(
  client: Pick<QueryClient, 'fetchQuery'>,
  storeId: WireId,
  { correction }: Sale,
) {
  if (!correction?.of || !correction.terms) return
  try {
    const query = orderQueries.sale(storeId, correction.of)
    const invoice = await client.fetchQuery({ ...query, staleTime: 0, retry: false })
    if (!invoice) return
    const now = paidTermsOf(invoice)
    // Nothing more comes once it is voided, and a transfer that nobody has seen would count as paid.
    return isCancelled(invoice.status) ? { owed: 0, fires: 0, next: now.next } : now
  } catch (error) {
    logFailure('Pagado hasta hoy:', error)
  }
}

/** Reads the catalogue beside the payment, so that a till that stands open sells at today's prices. */
export function useTodaysPrices({ id, slug }: Store, counter: Counter) {
  const queryClient = useQueryClient()
  const [told, setTold] = useState<{ saleKey: string; changes: PriceChange[] }>()
  const reading = useRef<Promise<void>>(null)

  return {
    /** What became dearer or cheaper in a sale since it was rung up. */
    changesIn: (saleKey: string) => (told?.saleKey === saleKey ? told.changes : []),
    read() {
      const catalogue = { ...tillQueries.catalogue(slug), staleTime: 0, retry: false }
      const opened = counter.sale()
      const reads = () =>
        Promise.all([
          queryClient.fetchQuery(catalogue),
          feeNow(id, opened),
          buyerNow(queryClient, id, opened.selectedCustomer),
          paidNow(queryClient, id, opened),
        ])
      // The payment is drawn first: on a cheap phone each call that goes out holds it up.
      const mine = new Promise<void>((drawn) => whenIdle(drawn)).then(reads).then(
        ([{ products }, fee, buyer, paid]) => {
          // What has been charged by now stays as it was charged.
          if (reading.current !== mine) return
          // Prices hold for any sale, a fee and a discount only where they were asked for.
          const now = counter.sale()
          const { saleKey, cart, account, correction, delivery, selectedCustomer } = now
          const terms = correction?.terms
          const { cart: current, changes } = atTodaysPrices(
            cart,
            account.lines,
            products,
            terms?.lines,
          )
          counter.change({ cart: current })
          if (paid && terms && terms === opened.correction?.terms) {
            counter.change({ correction: { ...correction, terms: { ...terms, ...paid } } })
          }
          if (
            delivery &&
            delivery === opened.delivery &&
            fee !== undefined &&
            fee !== delivery.fee
          ) {
            changes.push({ name: 'Delivery', from: delivery.fee, to: fee })
            counter.change({ delivery: { ...delivery, fee } })
          }
          if (buyer && selectedCustomer === opened.selectedCustomer) {
            const { discount_percentage } = withDiscountOf(now, buyer)
            const before = counter.sale()
            counter.change({ selectedCustomer: { ...selectedCustomer!, discount_percentage } })
            const [from, to] = [before, counter.sale()].map((sale) =>
              discountOf(sale, current),
            ) as [number, number]
            if (from !== to) changes.push({ name: 'Descuento', from, to })
          }
          setTold((before) => ({
            saleKey,
            changes: [...(before?.saleKey === saleKey ? before.changes : []), ...changes],
          }))
        },
        (error: unknown) => logFailure('Precios de hoy:', error),
      )
      reading.current = mine
    },
    /** Before the charge: the prices have come, or no longer matter. */
    async settle() {
      await Promise.race([reading.current, pause(PATIENCE_MS)])
      reading.current = null
    },
  }
}
