import { toCents, toNumber } from '@/core/numbers'
import { methodsOnPaper, sentAs } from '@/store/money/paymentMethods'
import { type KnownRates, withStandIns } from '@/store/money/rates'
import { tenderOf, totalsOf, worthOfTotals } from '@/store/money/tender'
import { bsRateOf } from '@/store/orders/bsRate'
import { paidOf, restOf } from '@/store/orders/orderMoney'
import type { InvoiceEdit, Order, PosPaymentFields } from '@/store/orders/orderRecords'

export type Amount = keyof PosPaymentFields

const AMOUNTS: readonly Amount[] = methodsOnPaper().map(({ id }) => sentAs(id))
const PAYMENT_TEXTS = ['source', 'reference', 'payment_notes', 'tron_hash'] as const
const PAYMENT_FIELDS = [...AMOUNTS, ...PAYMENT_TEXTS]

export type InvoiceEditForm = Record<
  | Amount
  | (typeof PAYMENT_TEXTS)[number]
  | 'notes'
  | 'table_number'
  | 'customer_id'
  | 'delivery_address'
  | 'driver_id',
  string
>

const recordIn = (value: unknown) =>
  (typeof value === 'object' && value !== null ? value : {}) as Record<string, unknown>

const textOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

export function editFormOf(order: Order): InvoiceEditForm {
  const payment = recordIn(order.payment_method)
  const delivery = recordIn(order.delivery_info)
  const amounts = Object.fromEntries(AMOUNTS.map((key) => [key, textOf(payment[key])]))
  return {
    ...(amounts as Record<Amount, string>),
    notes: textOf(order.notes),
    table_number: textOf(order.table_number),
    customer_id: textOf(order.customer_id),
    source: textOf(payment.source),
    reference: textOf(payment.reference),
    payment_notes: textOf(payment.notes),
    tron_hash: textOf(recordIn(payment.meta).usdt_tron_hash),
    delivery_address: textOf(delivery.address),
    driver_id: textOf(delivery.driver_id),
  }
}

/**
 * The parts that have come so far, in dollars, to which the next one is added. 0 if the announced payment
 * covers the total: its cash hasn't come yet.
 */
export const partsIn = (order: Order): number => (restOf(order) > 0 ? paidOf(order) : 0)

/**
 * How much the amounts exceed the price, in dollars; the cash box counts that as change. Bolívares may have
 * been paid at today's rate or at that of the order, so the one counts by which they are worth less.
 */
export function changeIn(order: Order, form: InvoiceEditForm, today: KnownRates): number {
  const rates = withStandIns(today)
  const bs = Math.max(rates.bs, bsRateOf(order, rates.bs) ?? 0)
  const others = totalsOf(
    tenderOf(({ id }) => (id === 'bs_transfer' ? 0 : toNumber(form[sentAs(id)]))),
  )
  // The form's `bs` is the sum of all bolívares.
  const totals = { ...others, ves: Math.max(toNumber(form.bs), others.ves) }
  const over = toCents(worthOfTotals(totals, { ...rates, bs }) - toNumber(order.total_usdt))
  return over > 1 ? over / 100 : 0
}

export const hasAmount = (typed: Partial<InvoiceEditForm>): boolean =>
  AMOUNTS.some((key) => key in typed)

/** Whether the stored order holds all that was typed. */
export function isInPlace(order: Order, typed: Partial<InvoiceEditForm>): boolean {
  const stored = editFormOf(order)
  return Object.entries(typed).every(([name, text]) => {
    const held = stored[name as keyof InvoiceEditForm]
    return AMOUNTS.includes(name as Amount) ? toNumber(held) === toNumber(text) : held === text
  })
}

/**
 * What was typed, without the amounts that a colleague has changed meanwhile; without any amount, if the
 * order was paid meanwhile.
 */
export function withoutChanged(
  typed: Partial<InvoiceEditForm>,
  before: Order,
  now: Order,
): Partial<InvoiceEditForm> {
  const [earlier, newest] = [before, now].map(editFormOf)
  const isKept = (key: string) =>
    !AMOUNTS.includes(key as Amount) ||
    (before.payment_status === now.payment_status &&
      // Compared as numbers, as a new part turns an empty amount into 0.
      toNumber(earlier![key as Amount]) === toNumber(newest![key as Amount]))
  return Object.fromEntries(Object.entries(typed).filter(([key]) => isKept(key)))
}

/** The error of the first wrong amount. */
export function amountError(form: InvoiceEditForm): Partial<Record<Amount, string>> {
  const wrong = AMOUNTS.find((key) => form[key] !== '' && !/^\d*\.?\d+$/.test(form[key].trim()))
  return wrong ? { [wrong]: `Monto inválido en ${wrong}` } : {}
}

function paymentOf(order: Order, form: InvoiceEditForm): InvoiceEdit['payment_method'] {
  const stored = order.payment_method
  if (typeof stored === 'string' && PAYMENT_FIELDS.every((key) => !form[key])) return stored
  const base = recordIn(stored)
  const payment: Record<string, unknown> = {
    ...base,
    source: form.source || base.source || null,
    reference: form.reference || null,
    notes: form.payment_notes || null,
    meta: { ...recordIn(base.meta), usdt_tron_hash: form.tron_hash || null },
  }
  for (const key of AMOUNTS) {
    if (form[key] === '') delete payment[key]
    else payment[key] = Number(form[key])
  }
  return payment
}

/** The edit as it is sent. Fields that the form doesn't show, such as a proof of payment, stay as they are. */
export const toInvoiceEdit = (order: Order, form: InvoiceEditForm): InvoiceEdit => ({
  notes: form.notes,
  table_number: form.table_number,
  customer_id: form.customer_id || null,
  payment_method: paymentOf(order, form),
  delivery_info: {
    ...recordIn(order.delivery_info),
    address: form.delivery_address || null,
    driver_id: form.driver_id || null,
  },
})
