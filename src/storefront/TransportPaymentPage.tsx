/*
 * Reads a transport bill by the session id in the address and hands it to FiresPayment, together
 * with the ways to pay it, to check whether it was paid and to read it again. RideBill holds no
 * state of its own: the query feeds the screen, the check and the query key alike. A new scan
 * value remounts it.
 */
import { useQuery } from '@tanstack/react-query'
import { useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { apiPath, http } from '@/core/net/http'
import { readNow } from '@/core/writes/storedNow'
import { FiresPayment, useScan } from './pay/FiresPayment'
import { paymentQueries } from './pay/queries'

/** The page where a customer pays a driver's bill for a ride or a delivery in Fires. */
export const TransportPaymentPage = () => <RideBill key={useScan()} />

function RideBill() {
  const { sessionId = '' } = useParams()
  const query = paymentQueries.transport(sessionId)
  const reading = useQuery(query)
  // An answer without its transport mark yields no bill, even if it carries a session.
  const session = reading.data?.transport && reading.data.session
  return (
    <FiresPayment
      name={`ride-bill:${sessionId}`}
      reading={reading}
      bill={
        session && {
          payee: 'Transporte',
          fires: session.total_fires,
          isExpired:
            (session.is_expired || session.status === 'expired') &&
            'Esta factura ha expirado. Pide al transportista que genere una nueva.',
          isPaid: session.status === 'paid' && 'Esta factura ya figura como pagada.',
          isPayer: session.is_payer,
        }
      }
      unavailable="Ocurrió un error al cargar la factura de transporte."
      send={() => http.post(apiPath`/api/transport/payments/${sessionId}/pay`)}
      findPaid={async () => {
        // Reads the bill anew instead of relying on what is on screen. Only a paid bill counts,
        // and not one marked as paid by somebody else: 'paid' with is_payer false gives null,
        // while 'paid' without is_payer is accepted.
        const now = await readNow(query)
        const { status, is_payer } = now?.session ?? {}
        return status === 'paid' && is_payer !== false ? now : null
      }}
      queryKey={query.queryKey}
      success="Pago completado con éxito"
      failure="No se pudo completar el pago"
      returnTo={paths.transportPayment(sessionId)}
      readAgain={() => void reading.refetch()}
      asksForLogin
    />
  )
}
