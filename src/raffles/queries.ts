import { queryOptions } from '@tanstack/react-query'
import { sharedKey } from '@/core/net/queryClient'
import { raffleApi } from './raffleApi'
import type { RaffleListFilters } from './records'

/** The key of every list of raffles begins with this. */
export const RAFFLE_LISTS = sharedKey('raffles', 'list')

/** No raffle is polled: writes and live events say when to read again. */
export const raffleQueries = {
  list: (filters: RaffleListFilters) =>
    queryOptions({
      queryKey: [...RAFFLE_LISTS, filters],
      queryFn: ({ signal }) => raffleApi.listRaffles(filters, signal),
    }),
  mine: queryOptions({
    queryKey: [...RAFFLE_LISTS, 'mine'],
    queryFn: ({ signal }) => raffleApi.getMyRaffles(signal),
    staleTime: 60_000,
  }),
  participated: queryOptions({
    queryKey: [...RAFFLE_LISTS, 'participated'],
    queryFn: ({ signal }) => raffleApi.getParticipatedRaffles(signal),
    staleTime: 60_000,
  }),
  settings: queryOptions({
    queryKey: ['raffles', 'settings'],
    queryFn: ({ signal }) => raffleApi.getRaffleSettings(signal),
    staleTime: 60_000,
  }),
}
