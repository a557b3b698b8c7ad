import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatUsd } from '@/core/format'
import type { WireId } from '@/core/wire'
import type { CashSession } from '@/store/money/cashRecords'
import { paymentMethodOf } from '@/store/money/paymentMethods'
import { withCorrections } from '@/store/orders/keptInPayment'
import { isSale } from '@/store/orders/orderStatus'
import { Notice } from '@/ui/Badge'
import { Figures } from '@/ui/Figures'
import { closingQueries } from './closingQueries'

/** A method that the application doesn't know reads as it came. */
const methodName = (key: string) => paymentMethodOf(key)?.label ?? key

/** What a shift has collected by each method: what must lie in the drawer, apart from what came otherwise. */
export function PaymentBreakdown({
  storeId,
  session,
}: {
  storeId: WireId
  session: CashSession | undefined
}) {
  const breakdown = Object.entries(session?.payment_breakdown ?? {})
  const { data: closing } = useQuery(closingQueries.detail(storeId, session?.id))
  const twice = withCorrections(closing?.orders ?? []).filter(
    (order) => order.corrected_by && isSale(order),
  )
  return (
    <>
      <h3 className="mt-2 font-semibold">Desglose de pagos</h3>
      {breakdown.length === 0 ? (
        <p className="text-soft">Sin desglose registrado.</p>
      ) : (
        <Figures
          figures={breakdown.map(([key, amount]) => ({
            label: methodName(key),
            value: formatAmount(amount),
          }))}
        />
      )}
      {/* Whoever counts the drawer would look for money that went back to its buyer. */}
      {twice.map(({ id, invoice_number, corrected_by, total_usdt }) => (
        <Notice key={id} tone="warning">
          La #{corrected_by} corrige la #{invoice_number}, que nadie ha anulado: los{' '}
          {formatUsd(total_usdt)} de la #{invoice_number} siguen contando aquí.
        </Notice>
      ))}
    </>
  )
}
