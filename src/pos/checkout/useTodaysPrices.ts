import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { pause } from '@/core/pause'
import { whenIdle } from '@/core/screens/whenIdle'
import type { WireId } from '@/core/wire'
import { paidTermsOf, type SoldTerms, termsWith } from '@/store/orders/corrections'
import { orderQueries } from '@/store/orders/orderQueries'
import { isCancelled } from '@/store/orders/orderStatus'
import type { FoundCustomer } from '@/store/people/customers'
import type { Product, Store } from '@/store/records'
import { buyerNow } from '../customers/buyerNow'
import { tillQueries } from '../queries'
import { atTodaysPrices, type PriceChange, subtotalOf } from '../sale/cart'
import { type Counter, discountOf, type Sale, withDiscountOf } from '../sale/sale'

/** How long a press on "Confirmar Pago" still waits for prices that are on their way. */
const PATIENCE_MS = 2000

/** Today's fee for the sale's delivery, which was priced when the order held something else. */
async function feeNow(
  storeId: WireId,
  { cart, delivery, correction }: Sale,
): Promise<number | undefined> {
  if (!delivery) return
  try {
    // This code is loaded already: the delivery was set in its dialog.
    const { quoteDelivery } = await import('../delivery/quoteDelivery')
    const quote = await quoteDelivery(storeId, subtotalOf(cart), delivery)
    const fee = toNumber(quote?.fare_usdt, delivery.fee)
    const today = { address: delivery.address || delivery.link, fee }
    return termsWith(correction?.terms, today).fee
  } catch (error) {
    logFailure('Delivery de hoy:', error)
  }
}

/** What has been paid for the invoice that a sale corrects: staff may have entered another part since. */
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
    // A voided invoice owes nothing, and only that is taken over. The amount paid stays as it was
    // read before: the new record also counts a transfer that nobody has confirmed.
    return isCancelled(invoice.status) ? { owed: 0, fires: 0, next: now.next } : now
  } catch (error) {
    logFailure('Pagado hasta hoy:', error)
  }
}

interface Today {
  products: readonly Product[]
  fee: number | undefined
  buyer: FoundCustomer | undefined
  paid: Partial<SoldTerms> | undefined
}

/**
 * The sale at today's prices, with what has changed. `asked` is the sale when the read began:
 * the fee and the discount hold only for the delivery and the customer that it had.
 */
function asOfToday(now: Sale, asked: Sale, { products, fee, buyer, paid }: Today) {
  const { account, correction, delivery, selectedCustomer } = now
  const terms = correction?.terms
  const { cart, changes } = atTodaysPrices(now.cart, account.lines, products, terms?.lines)
  const sale = { ...now, cart }
  if (paid && terms && terms === asked.correction?.terms) {
    sale.correction = { ...correction, terms: { ...terms, ...paid } }
  }
  if (delivery && delivery === asked.delivery && fee !== undefined && fee !== delivery.fee) {
    changes.push({ name: 'Delivery', from: delivery.fee, to: fee })
    sale.delivery = { ...delivery, fee }
  }
  if (buyer && selectedCustomer && selectedCustomer === asked.selectedCustomer) {
    const from = discountOf(sale, cart)
    const { discount_percentage } = withDiscountOf(sale, buyer)
    sale.selectedCustomer = { ...selectedCustomer, discount_percentage }
    const to = discountOf(sale, cart)
    if (from !== to) changes.push({ name: 'Descuento', from, to })
  }
  return { sale, changes }
}

/** Reads today's prices beside an open payment: a till stays open for days. */
export function useTodaysPrices({ id, slug }: Store, counter: Counter) {
  const queryClient = useQueryClient()
  const [told, setTold] = useState<{ saleKey: string; changes: PriceChange[] }>()
  const reading = useRef<Promise<void>>(null)

  return {
    /** What became dearer or cheaper in a sale since it was rung up. */
    changesIn: (saleKey: string) => (told?.saleKey === saleKey ? told.changes : []),
    read() {
      const catalogue = { ...tillQueries.catalogue(slug), staleTime: 0, retry: false }
      const asked = counter.sale()
      const readAll = async () => {
        // The payment is drawn before the calls go out: on a cheap phone, each of them delays it.
        await new Promise<void>((drawn) => whenIdle(drawn))
        const [{ products }, fee, buyer, paid] = await Promise.all([
          queryClient.fetchQuery(catalogue),
          feeNow(id, asked),
          buyerNow(queryClient, id, asked.selectedCustomer),
          paidNow(queryClient, id, asked),
        ])
        // A sale that has been charged meanwhile keeps its prices.
        if (reading.current !== mine) return
        const { sale, changes } = asOfToday(counter.sale(), asked, { products, fee, buyer, paid })
        const { saleKey } = sale
        counter.change(sale)
        setTold((before) => ({
          saleKey,
          changes: [...(before?.saleKey === saleKey ? before.changes : []), ...changes],
        }))
      }
      const mine = readAll().catch((error: unknown) => logFailure('Precios de hoy:', error))
      reading.current = mine
    },
    /** Called before the charge. Waits for the prices for a moment, and then ignores them. */
    async settle() {
      await Promise.race([reading.current, pause(PATIENCE_MS)])
      reading.current = null
    },
  }
}
