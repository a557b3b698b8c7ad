import type { QueryClient } from '@tanstack/react-query'
import { logFailure } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { sameId, type WireId } from '@/core/wire'
import { customerQueries, type FoundCustomer, searchTextOf } from '@/store/people/customers'
import { type Counter, soldTo } from '../sale/sale'

/** A sale's customer as the store knows them now: an invoice may have been set aside for days. */
export async function buyerNow(
  queryClient: QueryClient,
  storeId: WireId,
  buyer: FoundCustomer | null,
): Promise<FoundCustomer | undefined> {
  const known = searchTextOf(buyer)
  if (!known) return
  try {
    const search = { ...customerQueries.search(storeId, known), staleTime: 0 }
    const found = (await queryClient.fetchQuery(search)).find(({ id }) => sameId(id, buyer?.id))
    return found && { ...buyer, ...(await withTerms(queryClient, storeId, found)) }
  } catch (error) {
    logFailure('Descuento de hoy:', error)
  }
}

/** The customer with their discount from the register. If that can't be read, they stay as they are. */
const withTerms = (queryClient: QueryClient, storeId: WireId, found: FoundCustomer) =>
  queryClient
    .fetchQuery({ ...customerQueries.withTerms(storeId, found), staleTime: 0 })
    .catch((error: unknown) => {
      logFailure('Descuento del registro:', error)
      return found
    })

/** Names the customer of the sale at once. Their discount may follow a moment later. */
export async function sellTo(
  storeId: WireId,
  counter: Counter,
  customer: FoundCustomer,
): Promise<void> {
  counter.change(soldTo(customer))
  const selectedCustomer = await withTerms(appQueryClient, storeId, customer)
  if (counter.sale().selectedCustomer === customer) counter.change({ selectedCustomer })
}
