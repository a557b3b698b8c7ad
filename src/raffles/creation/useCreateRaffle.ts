import { useRef } from 'react'
import { asText } from '@/core/kept'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { RAFFLE_TEXTS } from '../constants'
import { withValidationDetail } from '../purchase/validation'
import { RAFFLE_LISTS, raffleQueries } from '../queries'
import { raffleApi } from '../raffleApi'
import type { Raffle, RaffleCreateRequest } from '../records'
import { creationCost } from './draft'

const { ERRORS, SUCCESS } = RAFFLE_TEXTS

/** Refuses a creation whose cost the platform has changed since the page read it. */
async function checkCost({ body, cost }: { body: RaffleCreateRequest; cost: number }) {
  const settings = await readNow(raffleQueries.settings).catch(() => null)
  if (settings && creationCost(body, settings) !== cost) {
    throw new Error(
      'El costo de creación cambió y no se cobró nada. Revísalo y crea la rifa otra vez.',
    )
  }
}

/**
 * A creation costs Fires and carries no key against repetition. After a lost answer, a new row
 * among the host's own raffles tells that it went through. The name alone tells nothing: a weekly
 * raffle keeps its name.
 */
export function useCreateRaffle(onCreated: (raffle: Raffle) => void) {
  // Only the name is kept over a reload: photos and bank data don't belong in the browser's
  // storage.
  const request = useRef<Parameters<typeof checkCost>[0]>(null)
  const ownRaffles = byNewRow({
    read: () => readNow(raffleQueries.mine),
    fits: (raffle, name: string) => raffle.name?.trim() === name,
  })
  const creation = useCheckedWrite({
    name: 'raffle-creation',
    input: asText,
    send: (_name: string) =>
      raffleApi.createRaffle(request.current!.body).catch(withValidationDetail),
    ...ownRaffles,
    before: async (name) =>
      (await Promise.all([ownRaffles.before(name), checkCost(request.current!)]))[0],
    refreshes: [RAFFLE_LISTS],
    movesMoney: true,
    success: SUCCESS.RAFFLE_CREATED,
    failure: ERRORS.GENERIC,
    onSuccess: (raffle) => onCreated(raffle),
  })
  /** `cost` is the one on screen. */
  const run = (body: RaffleCreateRequest, cost: number) => {
    request.current = { body, cost }
    return creation.run(body.name.trim())
  }
  return { ...creation, run }
}
