import { useQueryClient } from '@tanstack/react-query'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { isSame } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { RAFFLE_TEXTS } from './constants'
import { RAFFLE_LISTS } from './queries'
import type { Raffle, RaffleStatus } from './records'
import { roomApi } from './room/roomApi'
import { readsOfRaffle, roomQueries } from './roomQueries'

const { SUCCESS } = RAFFLE_TEXTS

/** Changes the raffle on screen at once, before the next read. */
function usePatchRaffle(code: string) {
  const queryClient = useQueryClient()
  return (changes: Partial<Raffle>) =>
    queryClient.setQueryData(
      roomQueries.detail(code).queryKey,
      (detail) => detail && { ...detail, raffle: { ...detail.raffle, ...changes } },
    )
}

/** Changes the account that the buyers of a prize raffle pay into, and nothing else. */
export function useUpdateRaffle(code: string, failure: string) {
  const patch = usePatchRaffle(code)
  return useWrite({
    send: (updates: Pick<Raffle, 'prizeMeta'>) =>
      orFoundInPlace(roomApi.updateRaffle(code, updates), async () => {
        const { raffle } = await readNow(roomQueries.detail(code))
        return isSame(raffle.prizeMeta?.bankingInfo, updates.prizeMeta?.bankingInfo) && raffle
      }),
    refreshes: [roomQueries.detail(code).queryKey, RAFFLE_LISTS],
    success: SUCCESS.RAFFLE_UPDATED,
    failure,
    onSuccess: (saved) => patch(saved),
  })
}

/** The raffle as it is now, if it has that status: this replaces a lost answer. */
export async function findWithStatus(code: string, status: RaffleStatus) {
  const detail = await readNow(roomQueries.detail(code))
  return detail.raffle.status === status && detail
}

export function useCancelRaffle(code: string, failure: string) {
  const patch = usePatchRaffle(code)
  return useWrite({
    send: () => orFoundInPlace(roomApi.deleteRaffle(code), () => findWithStatus(code, 'cancelled')),
    refreshes: readsOfRaffle(code),
    // The person who cancels may have bought numbers too.
    movesMoney: true,
    success: SUCCESS.RAFFLE_CANCELLED,
    failure,
    onSuccess: () => patch({ status: 'cancelled' }),
  })
}
