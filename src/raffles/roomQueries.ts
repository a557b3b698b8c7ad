import { queryOptions } from '@tanstack/react-query'
import { statusOf } from '@/core/net/failures'
import { RAFFLE_LISTS } from './queries'
import { roomApi } from './room/roomApi'

/** Asking again can't bring back a raffle that doesn't exist. */
const retry = (failures: number, error: Error) => failures < 2 && (statusOf(error) ?? 500) >= 500

export const roomQueries = {
  detail: (code: string) =>
    queryOptions({
      queryKey: ['raffles', 'detail', code],
      queryFn: ({ signal }) => roomApi.getRaffle(code, signal),
      staleTime: 10_000,
      retry,
    }),
  /** For its host, who may stand at a store's till: what begins with "raffles" is dropped there. */
  waitingDraw: (code: string) =>
    queryOptions({
      queryKey: ['waiting-draw', code],
      queryFn: ({ signal }) => roomApi.getRaffle(code, signal),
      retry,
    }),
  numbers: (code: string) =>
    queryOptions({
      // Under the detail's: reading that again reads them too.
      queryKey: ['raffles', 'detail', code, 'numbers'],
      queryFn: ({ signal }) => roomApi.getRaffleNumbers(code, signal),
      staleTime: 5000,
      retry,
      // Comparing thousands of records with the last ones would hold up a tap.
      structuralSharing: false,
    }),
  myNumbers: (code: string) =>
    queryOptions({
      queryKey: ['user', 'numbers', code],
      queryFn: ({ signal }) => roomApi.getMyRaffleNumbers(code, signal),
    }),
  participants: (code: string) =>
    queryOptions({
      queryKey: ['raffle-participants', code],
      queryFn: ({ signal }) => roomApi.getParticipants(code, signal),
    }),
}

/** What a sale or an ending changes: the raffle, its board and the lists that show it. */
export const readsOfRaffle = (code: string) =>
  [roomQueries.detail(code).queryKey, RAFFLE_LISTS] as const
