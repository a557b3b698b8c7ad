import { queryOptions } from '@tanstack/react-query'
import { raffleApi } from './raffleApi'
import type { RaffleListFilters } from './records'

/** A raffle's numbers lie under its detail: reading that again reads them too. */
export const raffleQueryKeys = {
  lists: () => ['raffles', 'list'] as const,
  list: (filters: RaffleListFilters) => ['raffles', 'list', filters] as const,
  detail: (code: string) => ['raffles', 'detail', code] as const,
  numbers: (code: string) => ['raffles', 'detail', code, 'numbers', 0] as const,
}

/** No raffle is polled: writes and live events say when to read again. */
export const raffleQueries = {
  list: (filters: RaffleListFilters) =>
    queryOptions({
      queryKey: raffleQueryKeys.list(filters),
      queryFn: ({ signal }) => raffleApi.listRaffles(filters, signal),
    }),
  mine: queryOptions({
    queryKey: ['user', 'raffles'],
    queryFn: ({ signal }) => raffleApi.getMyRaffles(signal),
    staleTime: 60_000,
  }),
  participated: queryOptions({
    queryKey: ['user', 'participated-raffles'],
    queryFn: ({ signal }) => raffleApi.getParticipatedRaffles(signal),
    staleTime: 60_000,
  }),
  settings: queryOptions({
    queryKey: ['raffles', 'settings'],
    queryFn: ({ signal }) => raffleApi.getRaffleSettings(signal),
    staleTime: 60_000,
  }),
}

/** Every list in which a raffle may stand. */
export const readsOfRaffleLists = [
  raffleQueryKeys.lists(),
  raffleQueries.mine.queryKey,
  raffleQueries.participated.queryKey,
] as const
