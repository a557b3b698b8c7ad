import { Gift } from 'lucide-react'
import { apiPath, http } from '@/core/http'
import { useWrite } from '@/core/useWrite'
import { Button } from '@/ui/Button'
import { giftText } from './messages'

/** Takes a gift that another person or the platform sent. */
export function GiftClaimButton({
  giftId,
  coinsAmount,
  firesAmount,
  onClaimed,
}: {
  giftId: string
  coinsAmount?: number | string
  firesAmount?: number | string
  onClaimed: (answer: unknown) => void
}) {
  const claim = useWrite({
    send: () => http.post(apiPath`/api/gifts/claim/${giftId}`),
    refreshes: [['header-balance']],
    success: `🎉 ¡Regalo reclamado! ${giftText({ coins_amount: coinsAmount, fires_amount: firesAmount })}`,
    failure: 'Error al reclamar regalo',
    onSuccess: onClaimed,
  })
  return (
    <Button icon={<Gift />} isBusy={claim.isRunning} onClick={() => void claim.run()}>
      {claim.isRunning ? 'Reclamando...' : 'Aceptar Regalo'}
    </Button>
  )
}
