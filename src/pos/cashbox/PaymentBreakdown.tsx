import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatUsd } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type { CashSession, CashSessionDetail } from '@/store/money/cashRecords'
import { paymentMethodOf } from '@/store/money/paymentMethods'
import { paidOf } from '@/store/orders/orderMoney'
import { orderQueries } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { correctedNumber, isCancelled, isSale } from '@/store/orders/orderStatus'
import { Notice } from '@/ui/Badge'
import { Figures } from '@/ui/Figures'
import { closingQueries } from './closingQueries'

/** A payment method that the application doesn't know is shown as it came. */
const methodName = (key: string) => paymentMethodOf(key)?.label ?? key

/** What a shift has collected by each method, so that the cash can be compared with the drawer. */
export function PaymentBreakdown({
  storeId,
  session,
}: {
  storeId: WireId
  session: CashSession | undefined
}) {
  const breakdown = Object.entries(session?.payment_breakdown ?? {})
  const { data: closing } = useQuery(closingQueries.detail(storeId, session?.id))
  const orders = closing?.orders ?? []
  // Only a sale that staff made can correct an invoice. One that isn't fully paid counts, too,
  // once it has taken over the parts that were paid before.
  const corrections = orders.filter(
    (sale) =>
      sale.seller_username &&
      correctedNumber(sale) &&
      (isSale(sale) || (!isCancelled(sale.status) && paidOf(sale) > 0)),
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
      {closing && <SoldBefore of={closing} />}
      {corrections.map((sale) => (
        <CountedTwice key={sale.id} {...{ storeId, sale, orders }} />
      ))}
    </>
  )
}

/**
 * Says that sales of earlier shifts, voided in this one, lower this shift's total. Without it,
 * a cashier who counts the drawer can't explain the difference.
 */
function SoldBefore({ of: { session, summary, orders = [] } }: { of: CashSessionDetail }) {
  const sold = orders.filter(isSale).reduce((sum, sale) => sum + toCents(sale.total_usdt), 0)
  const less = sold - toCents(summary?.total_sales_usdt ?? sold / 100)
  const voided = orders.filter(
    ({ status, payment_status, created_at }) =>
      isCancelled(status) &&
      payment_status === 'paid' &&
      Date.parse(created_at) < Date.parse(session.opened_at),
  )
  if (less <= 0 || voided.length === 0) return null
  const numbers = voided.map(({ invoice_number }) => `#${invoice_number}`).join(', ')
  const text = `Este turno resta ${formatUsd(less / 100)} de ventas anteriores que se anularon en él (${numbers}).`
  return (
    <Notice tone="warning">
      {text} Lo que nadie devolvió ni contó en otra factura sobra en la caja.
    </Notice>
  )
}

/**
 * Says that the breakdown counts a sale twice: with the invoice that it corrects, which nobody
 * has voided in this shift. The money of one of them has gone back to its buyer.
 */
function CountedTwice({
  storeId,
  sale,
  orders,
}: {
  storeId: WireId
  sale: Order
  orders: readonly Order[]
}) {
  const number = toNumber(correctedNumber(sale))
  // The shift's own list comes first: an invoice that was voided after the shift still counts there.
  const own = orders.find(({ invoice_number }) => invoice_number === number)
  const { data } = useQuery({ ...orderQueries.sale(storeId, number), enabled: !own })
  const before = own ?? data
  const counted = before && !isCancelled(before.status) ? paidOf(before) : 0
  if (counted === 0) return null
  return (
    <Notice tone="warning">
      La #{sale.invoice_number} corrige la #{number}, que no se anuló en este turno: hay{' '}
      {formatUsd(counted)} menos de lo que dice este desglose.
    </Notice>
  )
}
