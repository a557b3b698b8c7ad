import { displayText, formatBs, formatFires } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import { CURRENCIES } from '@/store/money/currencies'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { type Tender, tenderOf } from '@/store/money/tender'
import type { Order, OrderPayment } from './orderRecords'
import { type Billed, changeOf, overpaidFor, restOf, sentFor } from './paymentsDue'

type Undone = Pick<Order, 'payment_method'> &
  Billed &
  Partial<Pick<Order, 'status' | 'payment_status' | 'corrected_by' | 'delivery_photo_url'>> & {
    type?: string
    /** It still stands: what was paid over the counter lies in the drawer. */
    isStanding?: boolean
  }

/** The till undoes an order that it has corrected, and counts the same transfer for the new one. */
const mayCountAnew = ({ status, corrected_by }: Undone): boolean =>
  status === 'void' || Boolean(corrected_by)

/** All that its buyer has given by the time they have the goods, or have paid them before; no change. */
function givenFor(order: Undone, paid: OrderPayment): Tender {
  const rest = order.payment_status === 'paid' ? 0 : restOf(order, paid)
  const changes = changeOf(order, paid)
  return tenderOf(({ id, comesWith }) => {
    const amount = toNumber(paid[id]) + (id === 'cash_usdt' ? rest : 0)
    return comesWith === 'goods' ? toCents(amount - toNumber(changes[id])) / 100 : amount
  })
}

/** What the store, or its driver, has of an order that was called off. */
function refundFor(order: Undone): string {
  const { payment_method: paid, payment_status, change_fires, type, delivery_photo_url } = order
  if (!paid || typeof paid === 'string') return ''
  const isGiven = payment_status === 'paid' || Boolean(delivery_photo_url)
  // Whoever stands at the till has their cash back at once.
  const hasCashBack = paid.source === 'pos' && type !== 'delivery' && !order.isStanding
  const sent = isGiven && !hasCashBack ? givenFor(order, paid) : sentFor(order, paid)
  const sums = PAYMENT_METHODS.flatMap(({ id, comesWith, currency }) => {
    const amount = sent[id]
    // Fires have gone back already.
    if (comesWith === 'order' || amount <= 0) return []
    return CURRENCIES[currency].format(amount)
  })
  // Change comes out of the buyer's own Fires first, and those have gone back already.
  const change = payment_status === 'paid' ? toNumber(change_fires) - toNumber(paid.fires) : 0
  const isLess = sums.length > 0 && change > 0
  return sums.join(' y ') + (isLess ? `, menos ${formatFires(change)} de cambio,` : '')
}

/** The till's change that came out of a transfer: it belongs in the drawer again. */
function changeToReturn(order: Undone): string {
  const { payment_method: paid, payment_status } = order
  const isPaid = payment_status === 'paid' && typeof paid === 'object'
  if (!isPaid || paid?.source !== 'pos') return ''
  const change = toNumber(changeOf(order, paid).bs_cash) - toNumber(paid.bs_cash)
  return toCents(change) > 0 ? formatBs(change) : ''
}

/** What was too much may have gone back since the staff read of it: nobody notes that. */
function overpaidBefore(order: Undone, whenReturned: string): string {
  const overpaid = overpaidFor({ ...order, status: undefined })
  return overpaid && ` Resta los ${overpaid} de más ${whenReturned}.`
}

/** What its buyer must know once an order was called off. */
export function refundAdvice(order: Undone): string {
  const [sum, change] = [refundFor(order), changeToReturn(order)]
  const unless = mayCountAnew(order) ? ' y no lo contaron en otra factura' : ''
  const back = change && ` y devuélvele los ${change} de cambio`
  const less = overpaidBefore(order, 'si ya te los devolvió')
  return sum && `Si ya pagaste${unless}, pídele ${sum} a la tienda${back}.${less}`
}

/** The same for the staff, who may never have seen what its buyer says was transferred. */
export function refundDue(order: Undone, buyer: unknown): string {
  const [sum, change] = [refundFor(order), changeToReturn(order)]
  const conditions = [
    order.payment_status !== 'paid' && 'te llegó su pago',
    mayCountAnew(order) && 'no lo contaste en otra factura',
  ].filter(Boolean)
  const only = conditions.length > 0 ? ` si ${conditions.join(' y ')}` : ''
  const back = change && ` y recibe los ${change} de cambio`
  const less = overpaidBefore(order, 'si ya se los devolviste')
  return sum && `Devuelve ${sum} a ${displayText(buyer) || 'quien compró'}${back}${only}.${less}`
}

/** What whoever voids an invoice reads first. */
export const refundOnVoid = (order: Undone, buyer: unknown): string =>
  refundDue({ ...order, status: 'void', isStanding: true }, buyer)
