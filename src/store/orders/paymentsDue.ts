import { formatBs, formatFires, formatUsd } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { PAYMENT_METHODS, type PaymentMethod } from '@/store/money/paymentMethods'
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
  const due = PAYMENT_METHODS.flatMap((method): PaymentDue[] => {
    const { id, currency, comesWith } = method
    const amount = toNumber(paid[id])
    if (amount === 0 || hasCome(method, status)) return []
    const sum = currency === 'ves' ? formatBs(amount) : formatUsd(amount)
    const { transfer_reference, usdt_tron_hash } = paid.meta ?? {}
    const reference = id === 'bs_transfer' ? transfer_reference : usdt_tron_hash
    const text =
      comesWith === 'goods'
        ? `Cobra ${sum} al entregar${id === 'bs_pos' ? ', por punto de venta' : ''}`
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
