/*
 * Starts a payment for one trip as soon as the dialog mounts, then shows the resulting link and QR
 * code for the customer. The mount effect runs the write, which asks the back end for a session,
 * builds the link from its id and draws the picture. Success puts all three into state, and the
 * dialog goes from spinner to invoice; a failure shows as an alert in the same place.
 */
import { Copy, Download, ExternalLink, Share2 } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { downloadQrForUrl, qrDataUrl } from '@/core/links/qr'
import { getBackendErrorMessage } from '@/core/net/failures'
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { useAuth } from '@/core/session/session'
import { useWrite } from '@/core/writes/useWrite'
import { Button, buttonClass } from '@/ui/Button'
import { Dialog } from '@/ui/overlays/Dialog'
import { Spinner } from '@/ui/Spinner'
import { endLabel } from '../locations'
import { transportOperations } from '../operations'
import type { TransportRequest } from '../records'
import { requesterOf } from '../riders'
import { copyInvoiceLink, invoiceLink, shareInvoiceLink } from './invoiceLink'

/**
 * The session id is kept beside the link because it names the downloaded file, as in
 * "transport-qr-<id>.png".
 */
interface InvoiceResult {
  url: string
  sessionId: string
  /**
   * Without a picture the enlarging button is left out, while the link and the four actions below
   * it stay usable.
   */
  qrDataUrl: string | null
}

/**
 * Serves twice: as the error thrown when no session comes back, and as the fallback text when an
 * error is put into words for the alert.
 */
const FAILURE = 'No se pudo generar la factura'

/**
 * An empty answer and one without a session id end in the same error, before any link is built.
 * The picture is awaited together with the link, so both appear at once, and a rejection while
 * drawing it would fail the whole start.
 */
async function startTransportInvoice(requestId: string): Promise<InvoiceResult> {
  const sessionId = (await transportOperations.startPayment(requestId))?.session_id
  if (!sessionId) throw new Error(FAILURE)
  const url = invoiceLink(sessionId)
  return { url, sessionId, qrDataUrl: await qrDataUrl(url) }
}

/** Mounted anew for each trip, so that a late answer can't show under another one. */
export function TransportInvoiceModal({
  request,
  ...control
}: DialogControl & { request: TransportRequest }) {
  const userId = useAuth().user?.id
  // Stays null until the write succeeds. The dialog tests it before the error, so an invoice that
  // exists is shown first.
  const [invoice, setInvoice] = useState<InvoiceResult | null>(null)
  const starting = useWrite({
    send: startTransportInvoice,
    refreshes: { nothingBecause: 'an invoice changes nothing until it is paid' },
    failure: null,
    onSuccess: setInvoice,
  })
  // An effect event reads the current request without being a dependency of the effect.
  const start = useEffectEvent(() => void starting.run(request.id))
  // The empty list gives one start per mount. With the request as a dependency, each new object
  // for the same trip would ask for another payment session.
  useEffect(() => start(), [])

  return (
    <Dialog
      {...control}
      title="Factura de pago"
      note="Genera una factura para que el cliente pague con Fires."
    >
      {/* Names the customer and the place: a driver with several orders must not charge the wrong one. */}
      <p className="mb-4 font-semibold wrap-anywhere">
        {[requesterOf(request), endLabel(request, 'to', userId)].filter(Boolean).join(' · ')}
      </p>
      {invoice ? (
        <Invoice {...invoice} />
      ) : starting.error ? (
        <p role="alert" className="py-6 text-bad">
          {getBackendErrorMessage(starting.error, FAILURE)}
        </p>
      ) : (
        <p role="status" className="flex items-center justify-center gap-3 py-16 text-soft">
          <Spinner className="size-5 text-accent" />
          Generando...
        </p>
      )}
    </Dialog>
  )
}

/**
 * The picture is renamed to qr because the imported function qrDataUrl has the same name and would
 * be shadowed here.
 */
function Invoice({ url, sessionId, qrDataUrl: qr }: InvoiceResult) {
  // The enlarged dialog takes no data when it opens, hence void; it draws the picture from this
  // component's own scope.
  const dialogs = useDialogPile<{ enlarged: void }>()
  // One element serves both the button and the enlarged dialog. Its full width lets the container
  // set the size: w-52 in the button, at most max-w-80 in the dialog.
  const picture = qr && (
    <img src={qr} alt="QR de pago" className="aspect-square w-full rounded-field" />
  )
  return (
    <div className="grid grid-cols-1 gap-4">
      {picture && (
        <button
          type="button"
          aria-label="Ampliar QR"
          className="mx-auto w-52 cursor-zoom-in"
          onClick={() => dialogs.open('enlarged')}
        >
          {picture}
        </button>
      )}
      <p className="rounded-field bg-raised px-4 py-3 text-note">
        <span className="block text-faint">Link</span>
        <span className="break-all select-all">{url}</span>
      </p>
      <div className="grid grid-cols-2 gap-2 *:px-3">
        <Button look="quiet" icon={<Copy />} onClick={() => void copyInvoiceLink(url)}>
          Copiar link
        </Button>
        <Button icon={<Share2 />} onClick={() => void shareInvoiceLink(url)}>
          Compartir
        </Button>
        <a href={url} target="_blank" rel="noreferrer" className={buttonClass({ look: 'quiet' })}>
          <ExternalLink />
          Abrir link
        </a>
        <Button
          look="quiet"
          icon={<Download />}
          onClick={() => void downloadQrForUrl(url, `transport-qr-${sessionId}.png`)}
        >
          Descargar QR
        </Button>
      </div>
      <PiledDialog of={dialogs} name="enlarged">
        {(control) => (
          <Dialog {...control} title="QR de pago">
            <div className="mx-auto max-w-80">{picture}</div>
          </Dialog>
        )}
      </PiledDialog>
    </div>
  )
}
