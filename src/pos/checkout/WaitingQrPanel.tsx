/*
 * Shows a QR payment that is waiting for the customer, with its amount in Fires, the time left and
 * the link as a QR code. The payment and its actions come from `QrPayment`, and nothing is drawn
 * while none is waiting. One button serves both steps: it creates the link first and extends the
 * session afterwards.
 */
import { timeHere } from '@/core/dates/backendClock'
import { useTimeLeft } from '@/core/dates/countdown'
import { formatCount } from '@/core/format'
import { storeQrUrl } from '@/core/links/links'
import { QrImage } from '@/core/links/QrImage'
import { Button } from '@/ui/Button'
import type { QrPayment } from './useQrPayment'

export function WaitingQrPanel({
  of: { waiting, createLink, isCreatingLink, extendQrSession, isExtending },
  slug,
}: {
  of: QrPayment
  slug: string
}) {
  if (!waiting) return null
  const { orderId, fires, qrSessionId, expiresAt } = waiting
  // Without a session this is falsy, which hides the QR code and the link and makes the button
  // create one.
  const link = qrSessionId && `${storeQrUrl(slug)}/${qrSessionId}`
  return (
    <section
      aria-label="Pago QR en espera"
      className="mb-2 grid gap-2 rounded-card border border-fire/50 p-3 text-note text-soft"
    >
      <div className="flex items-start justify-between gap-3">
        <div className="grid justify-items-start gap-0.5">
          <h3 className="text-section text-fire">Pago QR en espera</h3>
          <p>Orden ID: {orderId.slice(0, 8)}...</p>
          <p>
            Monto a pagar: <b className="text-ink">{formatCount(fires)} Fires</b>
          </p>
          {expiresAt && <TimeLeft until={timeHere(expiresAt)} />}
          <Button
            look="quiet"
            size="small"
            className="mt-1"
            isBusy={isExtending || isCreatingLink}
            onClick={link ? extendQrSession : createLink}
          >
            {isExtending ? 'Extendiendo…' : link ? 'Extender 5 min' : 'Crear link de pago'}
          </Button>
        </div>
        {link && <QrImage text={link} label="QR del pago" size={128} />}
      </div>
      {link && (
        <>
          <p>
            Link de pago: <span className="break-all text-ink select-all">{link}</span>
          </p>
          <p>Pide al cliente que escanee el QR de la tienda desde su app y confirme el pago.</p>
        </>
      )}
    </section>
  )
}

function TimeLeft({ until }: { until: number }) {
  // Rounded down to whole seconds: 125,900 ms gives 125, shown as "2m 5s", and 45 seconds are
  // shown without minutes. Under one second it already reads "0 min".
  const seconds = Math.floor(useTimeLeft(until) / 1000)
  const minutes = seconds >= 60 ? `${Math.floor(seconds / 60)}m ` : ''
  return (
    <p>
      Expira en <b className="text-ink">{seconds > 0 ? `${minutes}${seconds % 60}s` : '0 min'}</b>
    </p>
  )
}
