import type { ReactNode } from 'react'
import { formatBs, formatCount, formatDateTime, formatUsd } from '@/core/format'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import type { OrderDetails } from './orderDetails'
import { QuoteStatus } from './QuoteStatus'
import type { Delivery } from './useDelivery'
import type { Payment } from './usePayment'

/** What is paid, and what else was said about the order. */
export function PaymentSummary({
  payment: { figures, rates, displayCurrencies },
  delivery,
  details,
  onDetails,
  onEditDetails,
}: {
  payment: Payment
  delivery: Delivery
  details: OrderDetails
  onDetails: (change: Partial<OrderDetails>) => void
  onEditDetails: () => void
}) {
  const { user } = useAuth()
  const { total } = figures
  const place = delivery.address.trim()
  return (
    <div className="grid gap-3">
      <div>
        <div className="text-soft">Total a pagar</div>
        <div className="text-figure">{formatUsd(total)}</div>
        <div className="flex flex-wrap gap-x-4 text-soft">
          {displayCurrencies.includes('ves') && <span>≈ {formatBs(total * rates.bs)}</span>}
          {displayCurrencies.includes('fires') && (
            <span>≈ {formatCount(total * rates.fires)} 🔥</span>
          )}
        </div>
      </div>
      {place && (
        <SummaryRow label="Entrega" value="Delivery">
          <div className="max-h-16 overflow-y-auto text-note wrap-anywhere text-soft">{place}</div>
          {delivery.quote.state !== 'ready' && (
            <div className="mt-2">
              <QuoteStatus {...delivery.quote} />
            </div>
          )}
        </SummaryRow>
      )}
      {details.scheduledFor !== null && (
        <SummaryRow
          label="Pedido programado"
          value={formatDateTime(details.scheduledFor) || 'Sin fecha'}
        >
          <Button
            look="plain"
            size="small"
            className="-ml-4"
            onClick={() => onDetails({ scheduledFor: null })}
          >
            Pedir para ahora
          </Button>
        </SummaryRow>
      )}
      {!user && details.name.trim() && (
        <SummaryRow label="Invitado" value={details.name}>
          <Button look="plain" size="small" className="-ml-4" onClick={onEditDetails}>
            Cambiar mis datos
          </Button>
        </SummaryRow>
      )}
    </div>
  )
}

const SummaryRow = ({
  label,
  value,
  children,
}: {
  label: string
  value: string
  children: ReactNode
}) => (
  <div className="border-t border-line pt-3">
    <div className="flex justify-between gap-3">
      <span className="text-soft">{label}</span>
      <span className="font-semibold">{value}</span>
    </div>
    {children}
  </div>
)
