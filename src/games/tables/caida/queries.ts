/*
 * Describes how the lobby's list and a single room are fetched, cached and polled. Both are plain
 * query options, so components can watch them and other code can use their keys to refresh them.
 */
import { keepPreviousData, queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import { hasId } from '@/core/wire'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import type { CurrencyFilter } from '@/games/rooms/wager'
import type { CaidaRoom, OpenCaidaRoom } from '../caidaRecords'

/**
 * The start of each room's key, so that all cached rooms can be addressed together.
 */
export const CAIDA_ROOMS = sharedKey('caida-room')

export const caidaQueries = {
  /** The open rooms, the user's own first. */
  rooms: (filter: CurrencyFilter, userId: string) =>
    queryOptions({
      queryKey: [...OPEN_ROOMS, 'caida', filter],
      // The address has no filter. The answer is narrowed in select instead.
      queryFn: ({ signal }) =>
        http.get<{ caida?: OpenCaidaRoom[] }>('/api/games/active', { signal, isPolled: true }),
      // Ownness is 1 for a room that the user sits in and 0 otherwise, so b - a puts those first.
      // The sort is stable, which keeps the order of the answer within both groups.
      select: ({ caida }) => {
        const ownness = (room: CaidaRoom) => Number(hasId(room.player_ids, userId))
        return (caida ?? [])
          .filter(({ mode }) => filter === 'all' || mode === filter)
          .toSorted((a, b) => ownness(b) - ownness(a))
      },
      // A new filter applies to the last answer at once, as each answer holds all rooms.
      placeholderData: keepPreviousData,
      staleTime: 0,
      refetchInterval: pollEvery(8000),
    }),

  // With a gcTime of 0 a room is dropped once nothing watches it, so a return to it begins with a
  // new read and not with old cards.
  room: (code: string) =>
    queryOptions({
      queryKey: [...CAIDA_ROOMS, code],
      // Unwraps the answer, so the cached data is the room itself.
      queryFn: async ({ signal }) =>
        (
          await http.get<{ room: CaidaRoom }>(apiPath`/api/caida/room/${code}`, {
            signal,
            isPolled: true,
          })
        ).room,
      gcTime: 0,
      refetchInterval: pollEvery(5000),
    }),
}
