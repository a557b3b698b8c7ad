import { fiatQuery } from '@/core/money/fiat'
import { appQueryClient } from '@/core/net/queryClient'
import { positive, toCents, toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { knownRatesOf } from '@/store/money/rates'
import { moneyOf, worthOf } from './orderMoney'
import type { Invoice, Order, OrderCreateRequest, OrderPayment } from './orderRecords'
import { correctedNumber, isCancelled, isSale } from './orderStatus'
import { paymentIn } from './paymentIn'
import { isSameReference, tellingReferencesOf } from './references'

// Some back ends return an order's payment as it was sent, but drop other fields of the order. So the day and
// the change in Fires are also written into the payment, and read from there if the order lacks them.

const DAY_NOTE = /\bPara el (\d\d)\/(\d\d)\/(\d{4}), (\d\d:\d\d)/

/** "Para el 28/12/2026, 10:00": staff can read this note, too, when they edit the payment. */
const dayNoteOf = (scheduledFor: string): string =>
  scheduledFor.replace(/^(\d{4})-(\d\d)-(\d\d)T(\d\d:\d\d).*$/, 'Para el $3/$2/$1, $4')

function dayIn(notes: OrderPayment['notes']): string | undefined {
  const [, day, month, year, time] = DAY_NOTE.exec(notes ?? '') ?? []
  return time && `${year}-${month}-${day}T${time}`
}

export function keepInPayment(
  payment: OrderPayment,
  {
    scheduled_order,
    change_to_fires,
  }: Pick<OrderCreateRequest, 'scheduled_order' | 'change_to_fires'>,
): OrderPayment {
  const { scheduled_for } = scheduled_order
  const { change_fires } = change_to_fires
  return {
    ...payment,
    notes: scheduled_for && dayNoteOf(scheduled_for),
    meta: { ...payment.meta, scheduled_for, change_fires },
  }
}

/** Buyers control these fields, so they may only lower the change that the store hands out. */
function withKept<One extends Order | Invoice>(order: One): One {
  const paid = paymentIn(order)
  if (!paid) return order
  const scheduled_for = paid.meta?.scheduled_for ?? dayIn(paid.notes)
  const change_fires = positive(paid.meta?.change_fires)
  return {
    ...order,
    ...(!order.scheduled_order &&
      scheduled_for && { scheduled_order: { enabled: true, scheduled_for } }),
    ...(order.change_fires == null && change_fires && { change_fires }),
  }
}

/** Without a number, an order would match every sale that corrects nothing. */
const isCorrecting = (sale: Order, { invoice_number: number }: Order): boolean =>
  Boolean(sale.seller_username && number && sameId(correctedNumber(sale), number))

/**
 * Marks the orders that a paid sale in the same list corrects: they must not be collected again, and a paid
 * one counts twice until it is voided. Only staff's sales count, which name a seller.
 */
export function withCorrections(orders: readonly Order[]): Order[] {
  const sales = orders.filter((order) => correctedNumber(order) && isSale(order))
  return orders.map((order) => {
    const next = sales.find((sale) => isCorrecting(sale, order))
    const corrected_by = order.corrected_by ?? next?.invoice_number
    return corrected_by ? { ...order, corrected_by } : order
  })
}

/** Marks orders that name the same transfer. Only a sale and the order that it corrects may share one. */
export function withSameReferences(orders: readonly Order[]): Order[] {
  const paying = orders
    .filter(({ status }) => !isCancelled(status))
    .map((order) => ({ order, references: tellingReferencesOf(order) }))
    .filter(({ references }) => references.length > 0)
  return orders.map((order) => {
    const own = order.same_reference ? [] : tellingReferencesOf(order)
    const same_reference = paying.flatMap(({ order: one, references }) =>
      one.id !== order.id &&
      one.invoice_number &&
      references.some((theirs) => own.some((mine) => isSameReference(mine, theirs))) &&
      !isCorrecting(one, order) &&
      !isCorrecting(order, one)
        ? one.invoice_number
        : [],
    )
    return same_reference.length > 0 ? { ...order, same_reference } : order
  })
}

const lacksRate = (order: Order | Invoice): boolean =>
  !order.rates && Boolean(order.change_fires || toNumber(paymentIn(order)?.fires))

/** Lowers the change in Fires to what was paid too much: a buyer who brought the exact sum got none. */
function withinChange<One extends Order | Invoice>(order: One): One {
  const { change_fires, rates } = order
  if (!change_fires || !rates?.fires) return order
  const { returned } = moneyOf({ ...order, change_fires: 0 })
  const over = toCents(worthOf(returned) * rates.fires) / 100
  // Converting between currencies may lose one Fire.
  return over + 1 < change_fires ? { ...order, change_fires: over } : order
}

/**
 * Orders completed from what their payment holds. The rate of Fires always comes from the platform: with a
 * rate of their own, buyers could raise their change.
 */
export async function asKept<One extends Order | Invoice>(orders: readonly One[]): Promise<One[]> {
  const told = orders.map(withKept)
  if (!told.some(lacksRate)) return told
  const fiat = await appQueryClient
    .ensureQueryData({ ...fiatQuery, retry: false })
    .catch(() => undefined)
  const { fires } = knownRatesOf(fiat)
  return told.map((order, at) => {
    if (!fires || !lacksRate(order)) return order
    const rated = { ...order, rates: { fires } }
    return orders[at]!.change_fires == null ? withinChange(rated) : rated
  })
}
