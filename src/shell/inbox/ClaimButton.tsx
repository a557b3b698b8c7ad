/*
 * Picks one of three claim buttons by the type in the message's metadata, and each sends its own
 * request. Welcome and general gifts run through useGiftClaim, while a commission uses useWrite
 * directly and can look up its outcome in the messages. They also finish differently: the welcome
 * message is dismissed, the commission is shown as claimed and marked read, and a general gift
 * leaves the rest to the caller's onClaimed.
 */
import { Gift } from 'lucide-react'
import { formatAmount } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { toast } from '@/ui/overlays/toast'
import type { CommissionAnswer, InboxMessage } from '../records'
import { giftText } from './messages'
import { readMessages } from './queries'
import { useGiftClaim, useRefusal } from './useGiftClaim'
import { useInboxChanges } from './useInbox'

interface ClaimProps {
  message: InboxMessage
  onClaimed: () => void
}

/** Accepts what a message brings: a welcome gift, a commission, or another gift. */
export function ClaimButton(props: ClaimProps) {
  // The message must have metadata, or this throws while rendering. A type other than the two
  // named below falls through to GiftClaim, which needs a gift_id as well.
  const { type } = props.message.metadata!
  // Neither this branch nor the commission gets onClaimed, since both update the inbox themselves.
  if (type === 'welcome_event') return <WelcomeClaim message={props.message} />
  return type === 'settlement_claim' ? (
    <CommissionClaim message={props.message} />
  ) : (
    <GiftClaim {...props} />
  )
}

function WelcomeClaim({ message }: Pick<ClaimProps, 'message'>) {
  const inbox = useInboxChanges()
  const claim = useGiftClaim(message, {
    send: () =>
      http.post(
        '/api/welcome/accept',
        { event_id: message.metadata?.event_id },
        { isDirect: true },
      ),
    success: ({ coins_received, fires_received }) =>
      `🎉 Bienvenida reclamada: ${giftText({ coins_amount: coins_received, fires_amount: fires_received })}`,
    failure: 'Error al reclamar bienvenida',
    onSuccess: () => void inbox.dismiss(message.id),
  })
  return (
    <Button
      data-tutorial-target="welcome-message-accept"
      isBusy={claim.isRunning}
      onClick={claim.press}
    >
      🎁 Aceptar Bienvenida
    </Button>
  )
}

function CommissionClaim({ message }: Pick<ClaimProps, 'message'>) {
  const inbox = useInboxChanges()
  const onFailure = useRefusal(message)
  const claim = useWrite({
    onFailure,
    send: () =>
      orFoundInPlace(
        http.post<CommissionAnswer>(apiPath`/api/messages/${message.id}/claim`, undefined, {
          isDirect: true,
        }),
        async () => {
          // The message prop dates from before the request, so its claimed flag can't tell whether
          // the claim went through. A message that is gone, or whose claimed is not exactly true,
          // gives false. One that is claimed gives only an amount, so the success handler finds no
          // text and builds its own "Reclamado" line from that amount.
          const now = (await readMessages()).find(({ id }) => id === message.id)?.metadata
          return now?.claimed === true && { amount: now.amount }
        },
      ),
    movesMoney: true,
    failure: 'Error al reclamar comisión',
    // A commission claimed earlier arrives here as a success too: only the toast differs, and the
    // message is updated in the same way.
    onSuccess: ({ alreadyClaimed, message: text, amount }) => {
      if (alreadyClaimed) toast('Ya habías reclamado esta comisión anteriormente')
      else toast.success(`✅ ${text || `Reclamado 🔥${formatAmount(amount)} exitosamente`}`)
      // The old metadata is spread in first, so the type and amount stay beside the new flag.
      inbox.show(message.id, { metadata: { ...message.metadata, claimed: true } })
      void inbox.markRead(message.id)
    },
  })
  return (
    <>
      <Button isBusy={claim.isRunning} onClick={() => void claim.run()}>
        💰 Aceptar
      </Button>
      <span className="font-semibold text-fire">🔥 {formatAmount(message.metadata?.amount)}</span>
    </>
  )
}

/** Accepts a gift from another user or the platform. */
function GiftClaim({ message, onClaimed }: ClaimProps) {
  const claim = useGiftClaim(message, {
    send: () => http.post(apiPath`/api/gifts/claim/${message.metadata!.gift_id!}`),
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
