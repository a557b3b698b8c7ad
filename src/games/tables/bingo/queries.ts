import { keepPreviousData, queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import type { CurrencyFilter } from '@/games/rooms/wager'
import type { BingoRoom, BingoWeeklyTournament } from '../bingoRecords'

export interface RoomFilters {
  currency: CurrencyFilter
  mode: 'all' | '75' | '90'
  search: string
}

export const roomPath = (code: string) => apiPath`/api/bingo/v2/rooms/${code}`

/** Throws for an answer without `success`: it is a refusal, though it has no error status. */
export function succeeded<Answer extends { success?: boolean; error?: string }>(answer: Answer) {
  if (!answer.success) throw new Error(answer.error)
  return answer
}

export async function readRoom(code: string, signal?: AbortSignal): Promise<BingoRoom> {
  type Answer = { success: boolean; room: BingoRoom }
  return succeeded(
    await http.get<Answer>(roomPath(code), { signal, isDirect: true, isPolled: true }),
  ).room
}

/** Finds a private room by its code, as the list leaves it out. */
async function privateRoom(code: string, listed: BingoRoom[], signal: AbortSignal) {
  if (!/^\d{6}$/.test(code) || listed.some((room) => room.code === code)) return []
  const room = await readRoom(code, signal).catch(() => undefined)
  if (room?.status !== 'waiting' && room?.status !== 'in_progress') return []
  return [{ ...room, player_count: room.player_count ?? room.players?.length }]
}

export const memberOf = (room: BingoRoom, userId: string | undefined) =>
  room.players?.find(({ user_id }) => sameId(user_id, userId))

export const cardsHeld = (room: BingoRoom, userId: string | undefined) =>
  toNumber(memberOf(room, userId)?.cards_purchased)

/** The key of every read of a room's players and cards. */
export const BINGO_ROOM = sharedKey('bingo-room')

export const bingoQueries = {
  rooms: (filters: RoomFilters) =>
    queryOptions({
      queryKey: [...OPEN_ROOMS, 'bingo', filters],
      queryFn: async ({ signal }) => {
        const { currency, mode } = filters
        const set = Object.entries({ currency, mode }).filter(([, value]) => value !== 'all')
        const path = `/api/bingo/v2/rooms?${new URLSearchParams(set)}`
        const rooms =
          (await http.get<{ rooms?: BingoRoom[] }>(path, { signal, isPolled: true })).rooms ?? []
        return [...rooms, ...(await privateRoom(filters.search.trim(), rooms, signal))]
      },
      placeholderData: keepPreviousData,
      staleTime: 0,
      refetchInterval: pollEvery(8000),
    }),

  active: (userId: string | undefined) =>
    queryOptions({
      queryKey: [...OPEN_ROOMS, 'bingo-of', userId],
      enabled: Boolean(userId),
      queryFn: async ({ signal }) => {
        type Answer = { rooms?: Pick<BingoRoom, 'code' | 'status'>[] }
        return (await http.get<Answer>('/api/bingo/v2/active-rooms', { signal })).rooms ?? []
      },
      // Not cached: an old list offers the way back into a room that was just left.
      gcTime: 0,
      refetchInterval: pollEvery(15_000),
    }),

  tournament: queryOptions({
    queryKey: ['bingo-weekly-tournament'],
    queryFn: ({ signal }) =>
      http.get<BingoWeeklyTournament>('/api/bingo/v2/weekly-tournament', {
        signal,
        isPolled: true,
      }),
    staleTime: 15_000,
    refetchInterval: 30_000,
  }),

  /**
   * The waiting room and the game each have a key of their own: the old state of one leads back to
   * the other.
   */
  room: (code: string, screen: 'waiting' | 'game') =>
    queryOptions({
      queryKey: [...BINGO_ROOM, code, screen],
      queryFn: ({ signal }) => readRoom(code, signal),
      gcTime: 0,
      // Polled besides the events: a player who misses the start loses the cards' price.
      refetchInterval: screen === 'waiting' && pollEvery(5000),
      // No event tells of marks made on another device.
      refetchOnWindowFocus: 'always',
    }),

  mayClose: (code: string) =>
    queryOptions({
      queryKey: ['bingo-can-close', code],
      queryFn: async ({ signal }) => {
        const path = `${roomPath(code)}/can-close`
        return (
          await http.get<{ allowed: boolean }>(path, { signal, isDirect: true, isPolled: true })
        ).allowed
      },
      gcTime: 0,
    }),
}
