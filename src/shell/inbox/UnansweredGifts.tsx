import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useOpenWrites } from '@/core/writes/useOpenWrites'
import { giftText } from './messages'
import { GIFT_CLAIM } from './queries'
import { attendedGifts, checkOf } from './useGiftClaim'
import { useInboxChanges } from './useInbox'

/**
 * Finds out how claims ended whose answers got lost. After a reload, the gift's message may have no
 * button left that would do so.
 */
export function UnansweredGifts() {
  const ids = useOpenWrites(GIFT_CLAIM, (id) => !attendedGifts.has(id))
  return ids.map((id) => <UnansweredGift key={id} id={id} />)
}

function UnansweredGift({ id }: { id: string }) {
  const inbox = useInboxChanges()
  useCheckedWrite({
    ...checkOf(id),
    send: () => Promise.reject(new Error('Only its button claims a gift')),
    success: (gift) =>
      `🎉 ¡Regalo reclamado! ${giftText({ coins_amount: gift.coins_received, fires_amount: gift.fires_received })}`,
    failure: null,
    onSuccess: () => void inbox.dismiss(id),
  })
  return null
}
