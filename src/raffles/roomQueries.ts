import { queryOptions } from '@tanstack/react-query'
import { statusOf } from '@/core/net/failures'
import { RAFFLE_LISTS } from './queries'
import { roomApi } from './room/roomApi'

/** A raffle that doesn't exist isn't asked for again. */
const retry = (failures: number, error: Error) => failures < 2 && (statusOf(error) ?? 500) >= 500

export const roomQueries = {
  detail: (code: string) =>
    queryOptions({
      queryKey: ['raffles', 'detail', code],
      queryFn: ({ signal }) => roomApi.getRaffle(code, signal),
      staleTime: 10_000,
      retry,
    }),
  /**
   * A raffle whose draw waits for its host, who may be at a till meanwhile. The key doesn't begin
   * with "raffles": the till drops those reads.
   */
  waitingDraw: (code: string) =>
    queryOptions({
      queryKey: ['waiting-draw', code],
      queryFn: ({ signal }) => roomApi.getRaffle(code, signal),
      retry,
    }),
  numbers: (code: string) =>
    queryOptions({
      // Below the detail's key, so that reading the raffle again also reads its numbers.
      queryKey: ['raffles', 'detail', code, 'numbers'],
      queryFn: ({ signal }) => roomApi.getRaffleNumbers(code, signal),
      staleTime: 5000,
      retry,
      // Not compared with the last answer: with thousands of records that delays a tap.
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
