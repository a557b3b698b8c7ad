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
    /** It still stands: what was paid over the counter lies in the drawer. */
    isStanding?: boolean
  }

/**
 * The till undoes an order that it has corrected, and counts the same transfer for the new one. So does
 * whoever books another hour and names it again.
 */
const mayCountAnew = ({ status, corrected_by, same_reference }: Undone): boolean =>
  status === 'void' || Boolean(corrected_by) || Boolean(same_reference?.length)

/**
 * What the store, or its driver, has of an order that was called off; below 0 it has given more change
 * than it got in that way. Whoever has the goods has paid all that was asked for with them.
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

/** What its buyer gets back, and what is taken off it. */
function refundFor(order: Undone): string {
  if (order.money_passed_on) return ''
  const kept = keptOf(order)
  // Whoever stands at the till has their cash back at once.
  const isAtTheTill = sourceOf(order) === 'pos' && order.type !== 'delivery'
  const hasCashBack = isAtTheTill && !order.isStanding
  const sums = PAYMENT_METHODS.flatMap(({ id, comesWith, currency }) => {
    // Fires have gone back already.
    const isBack = comesWith === 'order' || (comesWith === 'goods' && hasCashBack)
    return isBack || kept[id] <= 0 ? [] : CURRENCIES[currency].format(kept[id])
  })
  // Change comes out of the buyer's own Fires first, and those have gone back already.
  const isLess = sums.length > 0 && order.payment_status === 'paid' && kept.fires < 0
  return sums.join(' y ') + (isLess ? `, menos ${formatFires(-kept.fires)} de cambio,` : '')
}

/** The till's change that came out of a transfer: it belongs in the drawer again. */
function changeToReturn(order: Undone): string {
  const isCharged = order.payment_status === 'paid' && sourceOf(order) === 'pos'
  const { bs_cash } = keptOf(order)
  return isCharged && bs_cash < 0 ? formatBs(-bs_cash) : ''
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

/** Who paid in Fires and reads only of the end would ask the store for them, too. */
export function firesGivenBack(order: Undone): string {
  const { fires } = keptOf(order)
  return fires > 0 ? `Los ${formatFires(fires)} ya volvieron a la billetera de quien los pagó.` : ''
}

/** What whoever voids an invoice reads first. */
export const refundOnVoid = (order: Undone, buyer: unknown): string =>
  refundDue({ ...order, status: 'void', isStanding: true }, buyer)
