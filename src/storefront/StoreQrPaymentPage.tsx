import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useNavigate, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { apiPath, http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { readNow } from '@/core/writes/storedNow'
import type { QrPaymentSession } from '@/store/orders/orderRecords'
import { FiresPayment, useScan } from './pay/FiresPayment'
import { paymentQueries } from './pay/queries'

/** Where a customer pays a store in Fires: the order of a link, or the one that waits at the counter. */
export const StoreQrPaymentPage = () => <StoreBill key={useScan()} />

function StoreBill() {
  const { slug = '', qrSessionId } = useParams()
  const navigate = useNavigate()
  const { user } = useAuth()
  // After a lost answer the page stays with that bill, even if the counter asks for another by now.
  const [triedId, setTriedId] = useState<string>()
  const query = paymentQueries.store(slug, qrSessionId ?? triedId)
  const reading = useQuery(query)
  const session = reading.data
  const id = qrSessionId ?? triedId ?? session?.qr_session_id
  return (
    <FiresPayment
      name={`store-qr:${id}`}
      reading={reading}
      bill={
        session && {
          payee: session.store_name || 'Tienda',
          fires: session.total_fires,
          isExpired:
            session.is_expired === true &&
            'Esta sesión de pago QR ha expirado. Pide al comercio que genere un nuevo QR.',
          isPaid: session.payment_status === 'paid' && 'Esta orden ya figura como pagada.',
          isPayer: session.is_payer,
          invoicePath: session.invoice_number
            ? paths.invoice(slug, session.invoice_number)
            : undefined,
        }
      }
      unavailable={
        qrSessionId
          ? 'Ocurrió un error al cargar la sesión de pago QR.'
          : 'No se encontró ninguna sesión de pago QR pendiente para esta tienda.'
      }
      storePath={qrSessionId ? undefined : paths.store(slug)}
      send={async () => {
        if (!id) throw new Error('Sesión de pago QR no disponible')
        return http.post<Partial<QrPaymentSession>>(apiPath`/api/store/order/qr/${id}/pay`)
      }}
      findPaid={async () => {
        setTriedId(id)
        const now = await readNow(paymentQueries.store(slug, id))
        return now?.payment_status === 'paid' && now.is_payer !== false ? now : null
      }}
      queryKey={query.queryKey}
      success="Pago QR completado con éxito"
      failure="No se pudo completar el pago QR"
      returnTo={id ? paths.storeQrSession(slug, id) : paths.storeQr(slug)}
      onPaid={(answer) => {
        const number = answer?.invoice_number ?? session?.invoice_number
        if (number) void navigate(paths.invoice(slug, number))
      }}
      readAgain={() => {
        // At the counter another order may have taken this one's place. Only its own link is
        // sure to show it, and that needs a login.
        if (user && id && !qrSessionId) {
          void navigate(paths.storeQrSession(slug, id), { replace: true })
        } else void reading.refetch()
      }}
    />
  )
}
