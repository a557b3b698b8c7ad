/*
 * Posts the claim for one gift through useGiftClaim, which supplies the press handler and the
 * running state that the button shows.
 */
import { Gift } from 'lucide-react'
import { apiPath, http } from '@/core/net/http'
import { Button } from '@/ui/Button'
import type { InboxMessage } from '../records'
import { giftText } from './messages'
import { useGiftClaim } from './useGiftClaim'

/** Takes a gift that another person or the platform sent. */
export function GiftClaimButton({
  giftId,
  message,
  onClaimed,
}: {
  /**
   * Passed apart from the message: the request takes its id from here, and the success text takes
   * its amounts from the message's metadata.
   */
  giftId: string
  message: InboxMessage
  onClaimed: () => void
}) {
  const claim = useGiftClaim(message, {
    send: () => http.post(apiPath`/api/gifts/claim/${giftId}`),
    movesMoney: true,
    success: `🎉 ¡Regalo reclamado! ${giftText(message.metadata ?? {})}`,
    failure: 'Error al reclamar regalo',
    onSuccess: onClaimed,
  })
  return (
    <Button icon={<Gift />} isBusy={claim.isRunning} onClick={claim.press}>
      {claim.isRunning ? 'Reclamando...' : 'Aceptar Regalo'}
    </Button>
  )
}
