/*
 * Offers the actions that fit a message: claiming, a note about a credited welcome prize, a link
 * to a transport request, or a link to a document. Each condition is checked on its own, and a
 * message that meets none of them shows nothing. Following either link also marks the message as
 * read.
 */
import { Suspense } from 'react'
import { goTo } from '@/core/links/goTo'
import { mediaUrl } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { safeHref } from '@/core/links/sitePaths'
import { lazyPart } from '@/core/screens/lazyPart'
import { Button, buttonClass } from '@/ui/Button'
import { toast } from '@/ui/overlays/toast'
import { Skeleton } from '@/ui/Skeleton'
import type { InboxMessage } from '../records'
import { waitsForClaim } from '../untilDone'
import { isTransportRequest } from './kinds'
import { giftText, transportSign } from './messages'
import { useInboxChanges } from './useInbox'

// Few messages have something to accept, and that needs more code than all other actions.
const ClaimButton = lazyPart(() => import('./ClaimButton').then((m) => m.ClaimButton))

interface ActionProps {
  message: InboxMessage
}

/** The actions that a message of its kind offers. */
export function MessageActions({
  message,
  onReload,
  onClose,
}: ActionProps & { onReload: () => void; onClose: () => void }) {
  const inbox = useInboxChanges()
  const { id, metadata } = message
  // Worked out for every message, but used only for document_ready; a falsy result leaves the link
  // out.
  const documentUrl = safeHref(mediaUrl(metadata?.pdf_url))
  // The reload after a claim waits for dismiss to resolve, so it does not start while the
  // dismissal is still under way. The Suspense boundary keeps the wait for the claim code to the
  // button's own place.
  return (
    <>
      {waitsForClaim(message) && (
        <Suspense fallback={<Skeleton className="h-11 w-40" />}>
          <ClaimButton message={message} onClaimed={() => void inbox.dismiss(id).then(onReload)} />
        </Suspense>
      )}
      {metadata?.type === 'welcome_event_notification' && (
        <p className="text-good">✅ Premio de bienvenida acreditado: {giftText(metadata)}</p>
      )}
      {isTransportRequest(message) && <TransportLink {...{ message, onClose }} />}
      {metadata?.type === 'document_ready' && documentUrl && (
        <a
          href={documentUrl}
          target="_blank"
          rel="noopener noreferrer"
          className={buttonClass({ look: 'quiet' })}
          onClick={() => void inbox.markRead(id)}
        >
          📄 Ver Documento
        </a>
      )}
    </>
  )
}

function TransportLink({ message, onClose }: ActionProps & { onClose: () => void }) {
  const inbox = useInboxChanges()
  const open = () => {
    // Without an id the function stops before it changes anything: the dialog stays open and the
    // message stays unread.
    const requestId = message.metadata?.request_id
    if (!requestId) {
      toast.error('ID de solicitud no encontrado en el mensaje')
      return
    }
    onClose()
    // Not awaited, so moving to the request does not wait for the message to be marked.
    void inbox.markRead(message.id)
    goTo(paths.transportRequest(requestId))
  }
  return (
    <Button look="quiet" onClick={open}>
      {transportSign(message)} Ver Actividad
    </Button>
  )
}
