import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatUsd } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type { CashSession, CashSessionDetail } from '@/store/money/cashRecords'
import { paymentMethodOf } from '@/store/money/paymentMethods'
import { paidOf } from '@/store/orders/orderMoney'
import { orderQueries } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { correctedIn, isCancelled, isSale } from '@/store/orders/orderStatus'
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
  const orders = closing?.orders ?? []
  // Only staff may say what a sale corrects. What is still owed takes over the parts that have come.
  const corrections = orders.filter(
    (sale) =>
      sale.seller_username &&
      correctedIn(sale) &&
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
 * What an earlier shift sold and this one voided is taken off here: whoever closes it would look for money
 * that they never had, or find some that the buyer who ran for their bus never paid.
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
 * Whoever counts the drawer would look for money that went back to its buyer: that of an invoice which a
 * sale of this shift corrects, and which was sold in this one or before.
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
  const number = toNumber(correctedIn(sale))
  // Voided after the shift, it still counts there.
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
