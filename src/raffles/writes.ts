import { useQueryClient } from '@tanstack/react-query'
import { useRef } from 'react'
import { byNewRow } from '@/core/writes/byNewRow'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow, useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { RAFFLE_TEXTS } from './constants'
import { withValidationDetail } from './purchase/validation'
import { RAFFLE_LISTS, raffleQueries } from './queries'
import { raffleApi } from './raffleApi'
import type { Raffle, RaffleCreateRequest, RaffleStatus } from './records'
import { roomApi } from './room/roomApi'
import { readsOfRaffle, roomQueries } from './roomQueries'

const { ERRORS, SUCCESS } = RAFFLE_TEXTS

/**
 * A creation costs Fires and carries no key against repetition. After a lost answer a new raffle
 * among the host's own tells that it went through; its name alone doesn't, a weekly one keeps it.
 */
export function useCreateRaffle(onCreated: (raffle: Raffle) => void) {
  // Only the name is kept over a reload: photos and bank data don't belong in the browser's storage.
  const request = useRef<RaffleCreateRequest>(null)
  const creation = useCheckedWrite({
    name: 'raffle-creation',
    send: (_name: string) => raffleApi.createRaffle(request.current!).catch(withValidationDetail),
    ...byNewRow({
      read: () => readNow(raffleQueries.mine),
      fits: (raffle, name: string) => raffle.name.trim() === name,
    }),
    refreshes: [RAFFLE_LISTS],
    movesMoney: true,
    success: SUCCESS.RAFFLE_CREATED,
    failure: ERRORS.GENERIC,
    onSuccess: (raffle) => onCreated(raffle),
  })
  const run = (body: RaffleCreateRequest) => {
    request.current = body
    return creation.run(body.name.trim())
  }
  return { ...creation, run }
}

/** Puts what a write has changed into the raffle on screen, ahead of the next read. */
function usePatchRaffle(code: string) {
  const queryClient = useQueryClient()
  return (changes: Partial<Raffle>) =>
    queryClient.setQueryData(
      roomQueries.detail(code).queryKey,
      (detail) => detail && { ...detail, raffle: { ...detail.raffle, ...changes } },
    )
}

export function useUpdateRaffle(code: string, failure: string) {
  const patch = usePatchRaffle(code)
  return useWrite({
    send: (updates: Partial<Raffle>) => roomApi.updateRaffle(code, updates),
    refreshes: [roomQueries.detail(code).queryKey, RAFFLE_LISTS],
    success: SUCCESS.RAFFLE_UPDATED,
    failure,
    onSuccess: (saved) => patch(saved),
  })
}

/** The raffle as it is now, if it has that status: what a lost answer would have said. */
export async function findWithStatus(code: string, status: RaffleStatus) {
  const detail = await readNow(roomQueries.detail(code))
  return detail.raffle.status === status && detail
}

export function useCancelRaffle(code: string, failure: string) {
  const patch = usePatchRaffle(code)
  return useWrite({
    send: () => orFoundInPlace(roomApi.deleteRaffle(code), () => findWithStatus(code, 'cancelled')),
    refreshes: readsOfRaffle(code),
    // Whoever cancels may have bought numbers too.
    movesMoney: true,
    success: SUCCESS.RAFFLE_CANCELLED,
    failure,
    onSuccess: () => patch({ status: 'cancelled' }),
  })
}
