import { useQueries } from '@tanstack/react-query'
import type { WireId } from '@/core/wire'
import type { CartLine } from '@/store/orders/cartRecords'
import { offerQuery } from '../queries'

/** The offers in a cart that had ended when the payment was opened. */
export function useEndedOffers(cart: readonly CartLine[], askedAt: number): WireId[] {
  const offers = [...new Set(cart.flatMap(({ extra }) => extra?.ogt?.offer_id ?? []))]
  const reads = useQueries({ queries: offers.map((id) => offerQuery(id, askedAt)) })
  return offers.filter((_, index) => reads[index]?.data === null)
}
