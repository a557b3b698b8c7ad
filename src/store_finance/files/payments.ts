/*
 * Turns an order's payments into report text, with each amount in the currency of its method.
 * partsOf breaks an order into methods, references and cents, and both paymentCell and
 * collectedRows build on it: the first writes the cell of one order, the second adds up many
 * orders. Amounts stay in cents until they are written.
 */
import { formatAmount, formatBs, formatUsd } from '@/core/format'
import type { DisplayCurrency } from '@/core/money/PriceDisplay'
import { toAmountText, toCents } from '@/core/numbers'
import { methodsOnPaper, type PaymentMethod, paymentMethodOf } from '@/store/money/paymentMethods'
import { amountSaid } from '@/store/orders/orderMoney'
import type { Paid } from '@/store/orders/paymentIn'
import { referencesBy } from '@/store/orders/references'

/**
 * Methods with nothing paid drop out here; a negative amount stays in.
 */
const partsOf = (order: Paid) =>
  methodsOnPaper()
    .map((method) => ({
      method,
      references: referencesBy(order, method),
      cents: toCents(amountSaid(order, method.id)),
    }))
    .filter(({ cents }) => cents !== 0)

/** A method's currency. The name of an unknown method tells whether it is in bolívares. */
const currencyOf = (method?: string | null): DisplayCurrency =>
  paymentMethodOf(method)?.currency ?? (method?.startsWith('bs_') ? 'ves' : 'fires')

export const isInDollars = (method?: string | null) => currencyOf(method) === 'usdt'

const WRITTEN_IN: Record<DisplayCurrency, (amount: unknown) => string> = {
  usdt: (amount) => `${formatUsd(amount)} USD`,
  ves: formatBs,
  fires: (amount) => `${formatAmount(amount)} Fuegos`,
}

/** An amount in its method's own currency. */
export const amountBy = (method: string | null | undefined, amount: unknown): string =>
  WRITTEN_IN[currencyOf(method)](amount)

/** "Efectivo USD $10.00 + Transf. Bs 365.00 ref. 00112233" */
export const paymentCell = (order: Paid) =>
  partsOf(order)
    .map(({ method, cents, references }) => {
      const amount = method.report.lead + toAmountText(cents / 100)
      return references.length > 0 ? `${amount} ref. ${references.join(', ')}` : amount
    })
    .join(' + ') || '-'

/** What each method has collected, in the order of first use. */
export function collectedRows(orders: readonly Paid[]): string[][] {
  // The method object is the key, so methodsOnPaper has to hand out the same objects for each
  // order. Adding cents avoids the drift of decimals such as 0.1 + 0.2.
  const sums = new Map<PaymentMethod, number>()
  for (const { method, cents } of orders.flatMap(partsOf)) {
    sums.set(method, (sums.get(method) ?? 0) + cents)
  }
  // A sum of zero or less gets no row: 500 and -500 cents cancel out.
  return [...sums]
    .filter(([, cents]) => cents > 0)
    .map(([{ id, report }, cents]) => [report.label, amountBy(id, cents / 100)])
}
