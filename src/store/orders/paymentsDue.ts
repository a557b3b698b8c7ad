import { formatBs, formatFires, formatUsd } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import { PAYMENT_METHODS, type PaymentMethod } from '@/store/money/paymentMethods'
import type { PaymentMethodId } from '@/store/records'
import type { Order, OrderStatus } from './orderRecords'

/** Whether a store has the money of a method once an order stands at `status`. */
export const hasCome = ({ comesWith }: PaymentMethod, status: OrderStatus): boolean =>
  comesWith === 'order' ||
  status === 'completed' ||
  (comesWith === 'acceptance' && status !== 'pending')

export interface PaymentDue {
  comesWith: PaymentMethod['comesWith']
  text: string
}

/** What the staff still has to see of an order's money: the transfer to look up, the cash to ask for. */
export function paymentsDue(order: Order): PaymentDue[] {
  const { payment_status, payment_method: paid, change_fires, status } = order
  if (payment_status !== 'unpaid' || !paid || typeof paid === 'string') return []
  const isPaidOneWay = PAYMENT_METHODS.filter(({ id }) => toNumber(paid[id]) !== 0).length === 1
  const dueInNotes: Partial<Record<PaymentMethodId, unknown>> =
    isPaidOneWay && !change_fires ? { cash_usdt: order.total_usdt, bs_cash: order.total_bsv } : {}
  const due = PAYMENT_METHODS.flatMap((method): PaymentDue[] => {
    const { id, currency, comesWith } = method
    const amount = toNumber(paid[id])
    if (amount === 0 || hasCome(method, status)) return []
    const format = currency === 'ves' ? formatBs : formatUsd
    const sum = format(amount)
    const total = toCents(dueInNotes[id])
    const change = total > 0 ? (toCents(amount) - total) / 100 : 0
    const { transfer_reference, usdt_tron_hash } = paid.meta ?? {}
    const reference = id === 'bs_transfer' ? transfer_reference : usdt_tron_hash
    const text =
      comesWith === 'goods'
        ? `Cobra ${sum} al entregar${id === 'bs_pos' ? ', por punto de venta' : ''}${change > 0 ? ` y da ${format(change)} de cambio` : ''}`
        : `Revisa el pago de ${sum}${reference ? `, ref. ${reference}` : ''}`
    return [{ comesWith, text }]
  })
  // Else the change would be handed over as cash too.
  if (change_fires && due.some(({ comesWith }) => comesWith === 'goods')) {
    const text = `No des cambio: recibe ${formatFires(change_fires)}`
    due.push({ comesWith: 'goods', text })
  }
  return due
}

/** What its buyer must know once an order was called off: the store alone has what was transferred. */
export function refundAdvice({ payment_method: paid }: Pick<Order, 'payment_method'>): string {
  const wasTransferred =
    typeof paid === 'object' &&
    PAYMENT_METHODS.some(
      ({ id, comesWith }) => comesWith === 'acceptance' && toNumber(paid?.[id]) > 0,
    )
  return wasTransferred ? 'Si ya transferiste, pídele tu dinero a la tienda.' : ''
}
