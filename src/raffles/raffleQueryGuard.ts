import { type Query, type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'

const RAFFLES = 'raffles'

/** Cancels and drops every raffle query, also later ones. Returns a function that ends this. */
export function keepRafflesOut(queryClient: QueryClient): () => void {
  const cache = queryClient.getQueryCache()
  const drop = (query: Query) => {
    cache.remove(query)
    // The cache announces a fetch just before it starts, when there is nothing to cancel yet.
    queueMicrotask(() => void query.cancel({ silent: true }))
  }
  for (const query of cache.findAll({ queryKey: [RAFFLES] })) drop(query)
  return cache.subscribe(({ type, query }) => {
    if (type !== 'removed' && String(query.queryKey[0]) === RAFFLES) drop(query)
  })
}

/** Store and payment screens call it, so that no raffle loads or polls behind them. */
export function useRaffleQueryGuard(): void {
  const queryClient = useQueryClient()
  useEffect(() => keepRafflesOut(queryClient), [queryClient])
}
