/*
 * Joins the raffle's detail, its numbers and the viewer's own numbers into the one Room object
 * that the room's parts read. useRaffleRoom runs the queries and passes their data through
 * numberStates and roomOf once detail and numbers are both there. It also hands out a refresher
 * that marks the cached reads as outdated, and tells a missing raffle from a failed read.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { statusOf } from '@/core/net/failures'
import { createRefresher } from '@/core/net/refresher'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import type { Read } from '@/ui/lists/Loaded'
import { type NumberStates, numberStates } from '../board/numberStates'
import type { RaffleDetail, RaffleNumber, RaffleWinner } from '../records'
import { roomQueries } from '../roomQueries'

/**
 * Tries the sources in turn: the list in a prize raffle's metadata, the detail's winner, then the
 * raffle's own winner fields. Without a winnerId the last one gives an empty list, so callers
 * needn't expect null.
 */
function winnersOf({ raffle, winner }: RaffleDetail): RaffleWinner[] {
  const { mode, prizeMeta, winnerId: userId } = raffle
  if (mode === 'prize' && Array.isArray(prizeMeta?.winners)) return prizeMeta.winners
  if (winner) return [winner]
  const { winnerUsername: username, winnerDisplayName: displayName, winnerNumber } = raffle
  return userId ? [{ userId, username, displayName, winningNumber: winnerNumber }] : []
}

/**
 * Counts people, not numbers: three sold numbers with two owners give 2. Reserved numbers and sold
 * ones without an owner are left out.
 */
const buyersAmong = (numbers: RaffleNumber[]) =>
  new Set(numbers.flatMap(({ state, ownerId }) => (state === 'sold' && ownerId ? [ownerId] : [])))
    .size

/** A raffle as its room shows it to one viewer. */
function roomOf(
  detail: RaffleDetail,
  numbers: RaffleNumber[],
  states: NumberStates,
  viewer: { id?: string; numbers: number[] },
) {
  const { raffle, stats, winnerContact, pendingRequests } = detail
  const isHost = sameId(viewer.id, raffle.hostId)
  // Progress is a whole percentage: 45 sold of 200 is 22.5, shown as 23. A total of 0 gives 0,
  // where the division would give NaN.
  return {
    ...states,
    raffle,
    isHost,
    userNumbers: viewer.numbers,
    progress: states.total === 0 ? 0 : Math.round((states.sold * 100) / states.total),
    pendingRequests: raffle.status === 'active' ? pendingRequests : 0,
    participants: stats?.totalParticipants ?? buyersAmong(numbers),
    pot: raffle.potFires || raffle.potCoins || 0,
    winners: winnersOf(detail),
    winnerContact: isHost && raffle.status === 'finished' ? winnerContact : null,
  }
}
/**
 * Derived from roomOf, so a field added there reaches the room's parts without a second
 * declaration.
 */
export type Room = ReturnType<typeof roomOf>

export function useRaffleRoom(code: string) {
  const { user } = useAuth()
  const queryClient = useQueryClient()
  const detail = useQuery(roomQueries.detail(code))
  const numbers = useQuery(roomQueries.numbers(code))
  // The detail may already bring the viewer's numbers. The separate query waits for the detail and
  // runs only if that list is missing or empty.
  const held = detail.data?.userNumbers
  const mine = useQuery({
    ...roomQueries.myNumbers(code),
    enabled: detail.data !== undefined && !held?.length,
  })

  const [refresh] = useState(() =>
    createRefresher(
      () => {
        // The requests hold photos, so they are read only when their list opens again.
        const { queryKey } = roomQueries.participants(code)
        void queryClient.invalidateQueries({ queryKey, refetchType: 'none' })
        // Returned as one promise, so the refresher can tell when both reads have settled.
        return Promise.all([
          queryClient.invalidateQueries({ queryKey: roomQueries.detail(code).queryKey }),
          queryClient.invalidateQueries({ queryKey: roomQueries.myNumbers(code).queryKey }),
        ])
      },
      { isOnlySeen: true },
    ),
  )
  // Cancels the refresher when the room is left. The useState above keeps the same one through all
  // renders.
  useEffect(() => refresh.cancel, [refresh])

  // Falls back to 0 numbers and an empty list while loading, so the states can be worked out on
  // each render.
  const states = numberStates(detail.data?.raffle?.numbersRange ?? 0, numbers.data ?? [])
  const viewer = { id: user?.id, numbers: held?.length ? held : (mine.data ?? []) }
  // Stays without data until the detail has a raffle and the numbers have arrived, so no part sees
  // half a room. An error or pause in either read counts for the whole.
  const read: Read<Room> = {
    data: detail.data?.raffle && numbers.data && roomOf(detail.data, numbers.data, states, viewer),
    isError: detail.isError || numbers.isError,
    isPaused: detail.isPaused || numbers.isPaused,
    refetch: refresh.now,
  }
  // Missing means a 404 or a good reply without a raffle. Other failures show up as read.isError
  // instead.
  const isMissing = statusOf(detail.error) === 404 || (detail.isSuccess && !detail.data.raffle)
  return { read, isMissing, refresh }
}
