import { displayText, formatBs, formatFires } from '@/core/format'
import { toCents } from '@/core/numbers'
import { CURRENCIES } from '@/store/money/currencies'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { type Tender, tenderOf } from '@/store/money/tender'
import { overpaidFor, restWithGoods } from './debts'
import { amountBy, type Billed, moneyOf, sentFor } from './orderMoney'
import type { Order } from './orderRecords'
import { sourceOf } from './paymentIn'

type Undone = Billed &
  Partial<
    Pick<Order, 'corrected_by' | 'money_passed_on' | 'delivery_photo_url' | 'same_reference'>
  > & {
    type?: string
    /** Not voided yet: cash paid over the counter still lies in the drawer. */
    isStanding?: boolean
  }

/**
 * Whether the payment may count for another order: one that corrects this one, or a new booking for which the
 * buyer has named the same transfer.
 */
const mayCountAnew = ({ status, corrected_by, same_reference }: Undone): boolean =>
  status === 'void' || Boolean(corrected_by) || Boolean(same_reference?.length)

/**
 * What the store or its driver holds of a cancelled order, by way of payment; negative where more change was
 * given than received. A buyer who has the goods has paid all that was due with them.
 */
function keptOf(order: Undone): Tender {
  const { announced, received, returned } = moneyOf(order)
  const hasGoods = Boolean(order.delivery_photo_url)
  const given = hasGoods ? [...announced, ...received] : sentFor(order)
  const rest = hasGoods ? restWithGoods(order) : 0
  return tenderOf(({ id }) => {
    const sum = amountBy(id, given) + (id === 'cash_usdt' ? rest : 0)
    return toCents(sum - amountBy(id, returned)) / 100
  })
}

/** The sums that go back to the buyer, and the change that is taken off them. */
function refundFor(order: Undone): string {
  if (order.money_passed_on) return ''
  const kept = keptOf(order)
  // A buyer at the till gets their cash back at once.
  const isAtTheTill = sourceOf(order) === 'pos' && order.type !== 'delivery'
  const hasCashBack = isAtTheTill && !order.isStanding
  const sums = PAYMENT_METHODS.flatMap(({ id, comesWith, currency }) => {
    // Fires go back by themselves.
    const isBack = comesWith === 'order' || (comesWith === 'goods' && hasCashBack)
    return isBack || kept[id] <= 0 ? [] : CURRENCIES[currency].format(kept[id])
  })
  // Change in Fires comes out of the Fires that the buyer paid; only what exceeds those is taken off here.
  const isLess = sums.length > 0 && order.payment_status === 'paid' && kept.fires < 0
  return sums.join(' y ') + (isLess ? `, menos ${formatFires(-kept.fires)} de cambio,` : '')
}

/** Cash that the till gave as change for a transfer: the buyer has to return it. */
function changeToReturn(order: Undone): string {
  const isCharged = order.payment_status === 'paid' && sourceOf(order) === 'pos'
  const { bs_cash } = keptOf(order)
  return isCharged && bs_cash < 0 ? formatBs(-bs_cash) : ''
}

/** Says that an overpayment may have been returned already, as that isn't recorded anywhere. */
function overpaidBefore(order: Undone, whenReturned: string): string {
  const overpaid = overpaidFor({ ...order, status: undefined })
  return overpaid && ` Resta los ${overpaid} de más ${whenReturned}.`
}

/** What the buyer of a cancelled order reads about their money. */
export function refundAdvice(order: Undone): string {
  const [sum, change] = [refundFor(order), changeToReturn(order)]
  const unless = mayCountAnew(order) ? ' y no lo contaron en otra factura' : ''
  const back = change && ` y devuélvele los ${change} de cambio`
  const less = overpaidBefore(order, 'si ya te los devolvió')
  return sum && `Si ya pagaste${unless}, pídele ${sum} a la tienda${back}.${less}`
}

/** The same for the staff, to whom an announced transfer may never have come. */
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

/** Says that Fires are back already, so that nobody asks the store for them. */
export function firesGivenBack(order: Undone): string {
  const { fires } = keptOf(order)
  return fires > 0 ? `Los ${formatFires(fires)} ya volvieron a la billetera de quien los pagó.` : ''
}

/** What staff read before they void an invoice. */
export const refundOnVoid = (order: Undone, buyer: unknown): string =>
  refundDue({ ...order, status: 'void', isStanding: true }, buyer)
