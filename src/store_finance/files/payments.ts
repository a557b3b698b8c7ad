import { formatAmount, formatBs, formatUsd } from '@/core/format'
import { toAmountText, toCents } from '@/core/numbers'
import type { Order } from '@/store/orders/orderRecords'
import type { PaymentMethodId } from '@/store/records'

/** In the order of print: what stands before an amount, and the name of a sum. */
const METHODS: { id: PaymentMethodId; lead: string; label: string }[] = [
  { id: 'cash_usdt', lead: 'Efectivo USD $', label: 'Efectivo (USD)' },
  { id: 'usdt_tron', lead: 'Tron $', label: 'Tron (USDT)' },
  { id: 'bs_cash', lead: 'Efectivo Bs ', label: 'Efectivo (Bs)' },
  { id: 'bs_pos', lead: 'POS Bs ', label: 'Punto de Venta (Bs)' },
  { id: 'bs_transfer', lead: 'Transf. Bs ', label: 'Pago Móvil / Transferencia (Bs)' },
  { id: 'fires', lead: 'Fuegos ', label: 'Fuegos' },
]

type Paid = Pick<Order, 'payment_method'>

const partsOf = ({ payment_method: paid }: Paid) =>
  METHODS.map((method) => ({
    method,
    cents: typeof paid === 'object' ? toCents(paid?.[method.id]) : 0,
  })).filter(({ cents }) => cents !== 0)

export const isInDollars = (method?: string | null) =>
  method === 'cash_usdt' || method === 'usdt_tron'

/** An amount in its method's own currency. */
export function amountBy(method: string | null | undefined, amount: unknown): string {
  if (isInDollars(method)) return `${formatUsd(amount)} USD`
  return method?.startsWith('bs_') ? formatBs(amount) : `${formatAmount(amount)} Fuegos`
}

/** "Efectivo USD $10.00 + POS Bs 365.00" */
export const paymentCell = (order: Paid) =>
  partsOf(order)
    .map(({ method, cents }) => method.lead + toAmountText(cents / 100))
    .join(' + ') || '-'

/** What each method collected, in the order in which they were first used. */
export function collectedRows(orders: readonly Paid[]): string[][] {
  const sums = new Map<(typeof METHODS)[number], number>()
  for (const { method, cents } of orders.flatMap(partsOf)) {
    sums.set(method, (sums.get(method) ?? 0) + cents)
  }
  return [...sums]
    .filter(([, cents]) => cents > 0)
    .map(([{ id, label }, cents]) => [label, amountBy(id, cents / 100)])
}
