import { useNavigate } from 'react-router'
import { formatAmount } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { safeHref } from '@/core/links/sitePaths'
import { apiPath, http } from '@/core/net/http'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { Button, buttonClass } from '@/ui/Button'
import { toast } from '@/ui/overlays/toast'
import type { CommissionAnswer, InboxMessage } from '../records'
import { GiftClaimButton } from './GiftClaimButton'
import { giftText, transportSign } from './messages'
import { readMessages } from './queries'
import { kindOf } from './urgent'
import { useGiftClaim } from './useGiftClaim'
import { useInboxChanges } from './useInbox'

interface ActionProps {
  message: InboxMessage
}

/** What a message of its kind offers to do. */
export function MessageActions({
  message,
  onReload,
  onClose,
}: ActionProps & { onReload: () => void; onClose: () => void }) {
  const inbox = useInboxChanges()
  const { id, metadata } = message
  const isTransportRequest = ['ride_request', 'delivery_request'].includes(kindOf(message))
  const documentUrl = safeHref(mediaUrl(metadata?.pdf_url))
  return (
    <>
      {metadata?.type === 'welcome_event' && metadata.event_id && (
        <WelcomeClaim message={message} />
      )}
      {metadata?.type === 'welcome_event_notification' && (
        <p className="text-good">✅ Premio de bienvenida acreditado: {giftText(metadata)}</p>
      )}
      {metadata?.type === 'settlement_claim' && metadata.claimed !== true && (
        <CommissionClaim message={message} />
      )}
      {isTransportRequest && <TransportLink {...{ message, onClose }} />}
      {metadata?.type === 'document_ready' && documentUrl && (
        <a
          href={documentUrl}
          target="_blank"
          rel="noopener noreferrer"
          className={buttonClass({ look: 'quiet' })}
        >
          📄 Ver Documento
        </a>
      )}
      {metadata?.type === 'gift_pending' && metadata.gift_id && (
        <GiftClaimButton
          giftId={metadata.gift_id}
          message={message}
          onClaimed={() => void inbox.dismiss(id).then(onReload)}
        />
      )}
    </>
  )
}

function WelcomeClaim({ message }: ActionProps) {
  const inbox = useInboxChanges()
  const claim = useGiftClaim(message, {
    send: () =>
      http.post(
        '/api/welcome/accept',
        { event_id: message.metadata?.event_id },
        { isDirect: true },
      ),
    movesMoney: true,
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

function CommissionClaim({ message }: ActionProps) {
  const inbox = useInboxChanges()
  const claim = useWrite({
    send: () =>
      orFoundInPlace(
        http.post<CommissionAnswer>(apiPath`/api/messages/${message.id}/claim`, undefined, {
          isDirect: true,
        }),
        async () => {
          const now = (await readMessages()).find(({ id }) => id === message.id)?.metadata
          return now?.claimed === true && { amount: now.amount }
        },
      ),
    movesMoney: true,
    failure: 'Error al reclamar comisión',
    onSuccess: ({ alreadyClaimed, message: text, amount }) => {
      if (alreadyClaimed) toast('Ya habías reclamado esta comisión anteriormente')
      else toast.success(`✅ ${text || `Reclamado 🔥${formatAmount(amount)} exitosamente`}`)
      inbox.show(message.id, { metadata: { ...message.metadata, claimed: true } })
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

function TransportLink({ message, onClose }: ActionProps & { onClose: () => void }) {
  const inbox = useInboxChanges()
  const navigate = useNavigate()
  const open = () => {
    const requestId = message.metadata?.request_id
    if (!requestId) {
      toast.error('ID de solicitud no encontrado en el mensaje')
      return
    }
    onClose()
    void inbox.markRead(message.id)
    void navigate(paths.transportRequest(requestId))
  }
  return (
    <Button look="quiet" onClick={open}>
      {transportSign(message)} Ver Actividad
    </Button>
  )
}
