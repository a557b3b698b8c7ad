import { useEffect, useRef } from 'react'
import { like } from '@/core/kept'
import {
  getBackendErrorMessage,
  isOutcomeUnknown,
  statusOf,
  wasTurnedAway,
} from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { Sending } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import type { InboxMessage, InboxMetadata, ReceivedGift } from '../records'
import { waitsForClaim } from '../untilDone'
import { GIFT_CLAIM, readMessages } from './queries'
import { useInboxChanges } from './useInbox'

export const isClaimedAlready = (error: unknown) =>
  getBackendErrorMessage(error).includes('ya reclamaste')

/** What a gift promises, with the ids by which the back end knows it. */
type Promised = ReceivedGift & Pick<InboxMetadata, 'gift_id' | 'event_id'>

const claimAgain = ({ gift_id, event_id }: Promised) =>
  gift_id
    ? http.post(apiPath`/api/gifts/claim/${gift_id}`, undefined, { isDirect: true })
    : http.post('/api/welcome/accept', { event_id }, { isDirect: true })

/** The messages whose own button is on screen, and reports how its claim ended. */
export const attendedGifts = new Set<string>()

/**
 * Finds out whether a claim succeeded. The message alone can't tell: it also goes when the gift
 * expires. So the gift is claimed again, which never credits it twice.
 */
export const checkOf = (messageId: string) => ({
  name: GIFT_CLAIM + messageId,
  input: like<Promised>({}),
  find: async (promised: Promised) => {
    const message = (await readMessages()).find(({ id }) => id === messageId)
    if (message && waitsForClaim(message)) return null
    try {
      await claimAgain(promised)
    } catch (error) {
      if (isClaimedAlready(error)) return promised
      if (isOutcomeUnknown(error) || wasTurnedAway(error)) throw error
      return null
    }
    return promised
  },
  onMissing: () => 'Tu regalo no se acreditó. Si sigue en tu buzón, acéptalo otra vez.',
  movesMoney: true as const,
})

const GONE = [404, 409, 410]

/**
 * Marks the message as read if its gift is gone. After any other refusal, it can be claimed again.
 */
export function useRefusal({ id }: InboxMessage) {
  const inbox = useInboxChanges()
  return (error: unknown) => {
    if (GONE.includes(statusOf(error) ?? 0) || isClaimedAlready(error)) void inbox.markRead(id)
  }
}

/** Claims a message's gift. If it was credited although the answer got lost, that is a success. */
export function useGiftClaim(gift: InboxMessage, write: Sending<unknown, ReceivedGift>) {
  const noteRefusal = useRefusal(gift)
  // This kind of gift is credited already, and only has to be seen.
  const mayBeCredited = useRef(gift.metadata?.type === 'welcome_event_notification')
  const promised: Promised = {
    coins_received: gift.metadata?.coins_amount,
    fires_received: gift.metadata?.fires_amount,
    gift_id: gift.metadata?.gift_id,
    event_id: gift.metadata?.event_id,
  }
  const claim = useCheckedWrite<Promised, ReceivedGift>({
    ...write,
    ...checkOf(gift.id),
    send: () =>
      write.send(promised).catch((error: unknown) => {
        if (mayBeCredited.current && isClaimedAlready(error)) return promised
        mayBeCredited.current ||= isOutcomeUnknown(error)
        throw error
      }),
    onFailure: (error, input) => {
      noteRefusal(error)
      write.onFailure?.(error, input)
    },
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
