import { useRef } from 'react'
import { getBackendErrorMessage, isOutcomeUnknown } from '@/core/failures'
import { useCheckedWrite } from '@/core/useCheckedWrite'
import type { Write } from '@/core/useWrite'
import { toast } from '@/ui/toast'
import type { InboxMessage, ReceivedGift } from '../records'
import { readMessages } from './queries'

export const isClaimedAlready = (error: unknown) =>
  getBackendErrorMessage(error).includes('ya reclamaste')

const waits = ({ metadata }: InboxMessage) =>
  metadata?.type === 'welcome_event' || metadata?.type === 'gift_pending'

/** Claims the gift of a message. One that was credited while its answer got lost is a success. */
export function useGiftClaim(gift: InboxMessage, write: Write<null, ReceivedGift>) {
  const wasUnanswered = useRef(false)
  const promised: ReceivedGift = {
    coins_received: gift.metadata?.coins_amount,
    fires_received: gift.metadata?.fires_amount,
  }
  const claim = useCheckedWrite<null, ReceivedGift, null>({
    ...write,
    name: `gift:${gift.id}`,
    send: () =>
      write.send(null).catch((error: unknown) => {
        if (wasUnanswered.current && isClaimedAlready(error)) return promised
        wasUnanswered.current ||= isOutcomeUnknown(error)
        throw error
      }),
    before: async () => null,
    find: async () => {
      const stillWaits = (await readMessages()).some((one) => one.id === gift.id && waits(one))
      return stillWaits ? null : promised
    },
  })
  const lookAgain = () => {
    toast('Estamos comprobando si tu regalo ya se acreditó.')
    return claim.settle()
  }
  return {
    isRunning: claim.isRunning,
    press: () => void (claim.open === undefined ? claim.run(null) : lookAgain()),
  }
}
