import { useEffect, useRef } from 'react'
import { getBackendErrorMessage, isOutcomeUnknown } from '@/core/net/failures'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { Write } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import type { InboxMessage, ReceivedGift } from '../records'
import { readMessages } from './queries'

export const isClaimedAlready = (error: unknown) =>
  getBackendErrorMessage(error).includes('ya reclamaste')

const waits = ({ metadata }: InboxMessage) =>
  metadata?.type === 'welcome_event' || metadata?.type === 'gift_pending'

export const GIFT_CLAIM = 'gift:'

/** The messages whose own button is on screen, and tells how its claim ended. */
export const attendedGifts = new Set<string>()

/** A claim's input is what the gift promised; it was credited once its message no longer waits. */
export const checkOf = (messageId: string) => ({
  name: GIFT_CLAIM + messageId,
  before: async () => null,
  find: async (promised: ReceivedGift) =>
    (await readMessages()).some((one) => one.id === messageId && waits(one)) ? null : promised,
})

/** Claims the gift of a message. One that was credited while its answer got lost is a success. */
export function useGiftClaim(gift: InboxMessage, write: Write<unknown, ReceivedGift>) {
  // One that came credited asks only to be seen.
  const mayBeCredited = useRef(gift.metadata?.type === 'welcome_event_notification')
  const promised: ReceivedGift = {
    coins_received: gift.metadata?.coins_amount,
    fires_received: gift.metadata?.fires_amount,
  }
  const claim = useCheckedWrite<ReceivedGift, ReceivedGift, null>({
    ...write,
    ...checkOf(gift.id),
    send: () =>
      write.send(promised).catch((error: unknown) => {
        if (mayBeCredited.current && isClaimedAlready(error)) return promised
        mayBeCredited.current ||= isOutcomeUnknown(error)
        throw error
      }),
  })
  useEffect(() => {
    attendedGifts.add(gift.id)
    return () => void attendedGifts.delete(gift.id)
  }, [gift.id])
  const lookAgain = () => {
    toast('Estamos comprobando si tu regalo ya se acreditó.')
    return claim.settle()
  }
  return {
    isRunning: claim.isRunning,
    press: () => void (claim.open === undefined ? claim.run(promised) : lookAgain()),
  }
}
