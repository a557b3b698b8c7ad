import { queryOptions } from '@tanstack/react-query'
import { statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { type ActiveRoomRef, OPEN_ROOMS, readOwnRooms } from '@/games/rooms/openRooms'
import type {
  ArenaCharacter,
  ArenaMatch,
  ArenaRating,
  ArenaSeat,
  ListedArenaMatch,
  RankedArenaPlayer,
  TeamSizeName,
} from '../matchRecords'

export type RankingMode = 'all' | TeamSizeName
export type RankingPeriod = 'all' | 'week' | 'month'

export const isArenaRoom = ({ game_type }: ActiveRoomRef) => game_type === 'moba_arena'

export interface ArenaRoomState {
  room: ArenaMatch
  players: ArenaSeat[]
}

/** The player's room. A player can be in only one, so after a lost answer this is the new one. */
export async function findOwnRoom() {
  const room = (await readOwnRooms()).find(isArenaRoom)
  return room !== undefined && { success: true, room }
}

export const arenaQueries = {
  rooms: queryOptions({
    queryKey: [...OPEN_ROOMS, 'arena'],
    queryFn: ({ signal }) =>
      http.get<ListedArenaMatch[]>('/api/moba/rooms', { signal, isPolled: true }),
    refetchInterval: pollEvery(5000),
    staleTime: 0,
  }),

  /** The player's rooms in all games, and whether a game is running in them. */
  ownRooms: queryOptions({
    queryKey: [...OPEN_ROOMS, 'arena', 'own'],
    queryFn: readOwnRooms,
    refetchInterval: pollEvery(5000),
    staleTime: 0,
  }),

  rating: queryOptions({
    queryKey: ['arena-rating'],
    queryFn: ({ signal }) => http.get<ArenaRating>('/api/moba/my-rating', { signal }),
    staleTime: 0,
  }),

  characters: queryOptions({
    queryKey: ['arena-characters'],
    queryFn: async ({ signal }) =>
      (await http.get<{ characters?: ArenaCharacter[] }>('/api/moba/characters', { signal }))
        .characters ?? [],
  }),

  ranking: (mode: RankingMode, period: RankingPeriod) =>
    queryOptions({
      queryKey: ['arena-ranking', mode, period],
      queryFn: async ({ signal }) => {
        const params = { mode, period, limit: 100 }
        const answer = await http.get<{ leaderboard?: RankedArenaPlayer[] }>('/api/moba/ranking', {
          params,
          signal,
        })
        return answer.leaderboard ?? []
      },
      staleTime: 0,
    }),

  room: (code: string) =>
    queryOptions({
      queryKey: ['arena-room', code],
      queryFn: ({ signal }) =>
        http.get<ArenaRoomState>(apiPath`/api/moba/rooms/${code}`, { signal, isPolled: true }),
      // A room that is gone doesn't come back.
      refetchInterval: ({ state }) => statusOf(state.error) !== 404 && pollEvery(3000)(),
      // Not tried again: the next poll does that.
      retry: false,
      gcTime: 0,
    }),
}
