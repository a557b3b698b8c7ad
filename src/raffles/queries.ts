import { queryOptions } from '@tanstack/react-query'
import { raffleApi } from './raffleApi'

/** No raffle is polled: writes and live events say when to read again. */
export const raffleQueries = {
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
