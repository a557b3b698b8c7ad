import type { QueryClient } from '@tanstack/react-query'
import { logFailure } from '@/core/net/failures'
import { sameId, type WireId } from '@/core/wire'
import { customerQueries, type FoundCustomer } from '@/store/people/customers'

/** A sale's customer as the store knows them by now: an invoice may have been set aside for days. */
export async function buyerNow(
  queryClient: QueryClient,
  storeId: WireId,
  buyer: FoundCustomer | null,
): Promise<FoundCustomer | undefined> {
  // What nobody types over at the till comes first.
  const known = buyer?.ci_full || buyer?.email || buyer?.phone || buyer?.full_name
  if (!known) return
  try {
    const search = { ...customerQueries.search(storeId, known), staleTime: 0 }
    const found = await queryClient.fetchQuery(search)
    return found.find(({ id }) => sameId(id, buyer?.id))
  } catch (error) {
    logFailure('Descuento de hoy:', error)
  }
}
