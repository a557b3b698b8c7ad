import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { TableCartItem } from '@/pos/tillRecords'
import { CURRENCIES } from '@/store/money/currencies'
import { PAYMENT_METHODS, sentAs } from '@/store/money/paymentMethods'
import { inPayment, tenderOf } from '@/store/money/tender'
import { type SoldTerms, soldTermsOf, termsWith } from '@/store/orders/corrections'
import { amountBy, moneyOf, restOf } from '@/store/orders/orderMoney'
import type { CurrencySnapshot, OrderPayment, PosOrderRequest } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { partedByPrice, soldIn } from '@/store/orders/soldLines'
import { orderedAtTable, versionOfTable } from '../pos/tables.ts'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import type { StoredCustomer } from '../store_finance/customerSeed.ts'
import { hasArrived } from '../transport/state.ts'
import { countedAs } from './corrections.ts'
import { collectedIn } from './orderPayment.ts'
import { buyerIdOf, customerIn, discountPercentFor } from './register.ts'
import { isAtTheTill, type NewOrder, type StoredOrder } from './storedOrder.ts'

/** A payment as the till sends it: with the amounts as typed, and the transfer alone called `bs`. */
function toPayment({ payment_method: typed }: PosOrderRequest): OrderPayment {
  if (typed.source === 'pos_qr') return { ...typed, fires: 0 }
  const amounts = tenderOf(({ id }) => toNumber(typed[sentAs(id)]))
  return { ...typed, ...inPayment(amounts) }
}

/** Whether a corrected order is still to be paid at its buyer's door, as one ordered from home. */
const isPaidAtHome = (world: World, before: StoredOrder) =>
  !hasArrived(world, before) &&
  (before.payment_status === 'unpaid' || !isAtTheTill(before.payment_method))

/**
 * The payment of a corrected delivery whose buyer had paid cash at the store. That counts, and the
 * driver asks for the rest. Null if only transfers had come.
 */
function withCashBefore(payment: OrderPayment, before: StoredOrder): OrderPayment | null {
  if (before.payment_status === 'unpaid' && restOf(before) === 0) return null
  const collected = collectedIn(before)
  const amounts = tenderOf(({ id, comesWith }) =>
    Math.max(0, toNumber(comesWith === 'goods' ? collected[id] : payment[id])),
  )
  const hasCash = PAYMENT_METHODS.some(({ id, comesWith }) => comesWith === 'goods' && amounts[id])
  return hasCash ? { ...payment, ...inPayment(amounts) } : null
}

/**
 * The money that had come for a corrected invoice whose rest is still due, with the references that
 * the bank knows it by. Fires aren't among it: they are refunded with the void.
 */
function paidBefore(
  payment: OrderPayment,
  { payment_method, ...before }: StoredOrder,
): OrderPayment {
  const { received } = moneyOf({ ...before, payment_method })
  const amounts = tenderOf(({ id }) => (id === 'fires' ? 0 : amountBy(id, received)))
  const { reference, notes, meta } = payment_method
  const { transfer_reference, usdt_tron_hash } = meta ?? {}
  return {
    ...payment,
    ...inPayment(amounts),
    reference,
    notes,
    meta: { ...payment.meta, transfer_reference, usdt_tron_hash },
  }
}

/**
 * How the buyer pays the new total of an order for which no money has come: in the way they had
 * chosen, if it was one. Otherwise in dollars, as cash.
 */
export function comingFor(
  before: StoredOrder,
  total: number,
  rates: CurrencySnapshot,
): Partial<OrderPayment> {
  const { announced, received } = moneyOf(before)
  const [only] = announced
  if (!only || announced.length + received.length > 1) return {}
  const { id, currency } = only.way
  return inPayment({ [id]: cents(total * CURRENCIES[currency].perDollar(rates)) })
}

/**
 * Whether a table's account is already paid. A till clears the account a moment after its sale, and
 * another till may charge it in between: so sales at the same version of the account count, too.
 */
function isSettled(world: World, sale: PosOrderRequest, account: readonly TableCartItem[]) {
  const version = sale.payment_method.meta?.table_version
  const charged = world.orders.filter(
    ({ store_id, invoice, payment_method, payment_status, status }) =>
      sameId(store_id, sale.store_id) &&
      invoice.table_number === sale.table_number &&
      payment_method.meta?.table_version === version &&
      payment_status === 'paid' &&
      !isCancelled(status),
  )
  const isWritten = versionOfTable(world, sale.store_id, sale.table_number) !== version
  const sold = isWritten ? [] : charged.flatMap(soldIn)
  return partedByPrice(account, [], sold).every(({ price }) => price !== undefined)
}

/** How a sale at the till is paid. If it corrects an order, that one may be paid already, or still be due. */
function paidAtTheTill(
  world: World,
  { type }: PosOrderRequest,
  payment: OrderPayment,
  before: StoredOrder | undefined,
): Pick<NewOrder, 'payment' | 'isPaid' | 'hasCome' | 'isUntyped'> {
  const isPaid = payment.source === 'pos'
  if (!isPaid || !before) return { payment, isPaid }
  if (type === 'delivery') {
    if (before.type !== 'delivery' || !isPaidAtHome(world, before)) return { payment, isPaid }
    const inParts = withCashBefore(payment, before)
    return { payment: inParts ?? payment, hasCome: inParts !== null }
  }
  const isUntyped = !PAYMENT_METHODS.some(({ id }) => toNumber(payment[id]) > 0)
  const staysOwed = isUntyped && toNumber(termsOf(world, before).owed) > 0
  return staysOwed
    ? { payment: paidBefore(payment, before), isUntyped }
    : { payment, isPaid, isUntyped }
}

/** The terms of an order that also hold for its correction. */
export function termsOf(world: World, order: StoredOrder): SoldTerms {
  const { customer: _, ...paid } = order
  return soldTermsOf({
    ...paid,
    ...order.invoice,
    items: order.items,
    customer_id: buyerIdOf(order),
    corrected_by: countedAs(world, order),
  })
}

/**
 * The name on an invoice. With a company's RIF its registered name comes first, as the company
 * accepts no other.
 */
function namedOn(listed: StoredCustomer | undefined, typed: string | null | undefined) {
  const known = listed?.ci_full && listed.full_name
  if (!known || typed?.includes(known)) return typed
  return [known, typed].filter(Boolean).join(', a nombre de ')
}

export function toTillOrder(world: World, sale: PosOrderRequest, seller: StoredUser): NewOrder {
  const payment = toPayment(sale)
  const { scheduled_for } = payment.meta ?? {}
  const listed = customerIn(world, sale.store_id, sale.customer_id)
  // The customer may have opened an account since the order was set aside.
  const customer_id = listed?.user_id ?? sale.customer_id
  const customer = userIn(world, customer_id)
  if (!customer && (payment.fires || sale.change_to_fires?.enabled)) {
    return refuse(400, 'Para usar Fuegos, selecciona un cliente con cuenta')
  }
  // Only a sale that settles a table's account sends the version of that account.
  const account =
    sale.payment_method.meta?.table_version !== undefined &&
    orderedAtTable(world, sale.store_id, sale.table_number)
  const before = world.orders.find(
    ({ store_id, invoice_number }) =>
      sameId(store_id, sale.store_id) && invoice_number === sale.payment_method.meta?.corrects,
  )
  const parts = partedByPrice(
    sale.items.map((item) => ({ ...item, id: item.product_id, cv_builder_id: null })),
    account || [],
    before && soldIn(before),
  )
  const terms = termsWith(before && termsOf(world, before), {
    customer_id,
    discount_percentage: listed && discountPercentFor(world, listed),
  })
  const isSameDelivery = sale.type === 'delivery' && before?.type === 'delivery'
  const owesFee = isSameDelivery && toNumber(before.invoice.delivery_fee_usdt) > 0
  if (owesFee && payment.source === 'pos_qr' && hasArrived(world, before)) {
    return refuse(
      409,
      'El pago QR no cobra el delivery, que ya llegó. Cobra esta venta en la caja.',
    )
  }
  return {
    storeId: sale.store_id,
    items: parts.map(({ line }) => line),
    earlier: parts.map(({ line: _, ...known }) => known),
    isPaidElsewhere: account && isSettled(world, sale, account),
    ...paidAtTheTill(world, sale, payment, before),
    type: sale.type,
    customer,
    seller,
    table: sale.table_number,
    guest: {
      ...sale.delivery_info?.customer,
      name: namedOn(listed, sale.delivery_info?.customer?.name),
      email: listed?.email,
      ci: listed?.ci_full,
    },
    guestId: customer ? undefined : listed?.user_id,
    discount_percentage: terms.discount_percentage,
    place: sale.delivery_info,
    rates: sale.currency_snapshot,
    requestId: sale.client_request_id,
    corrects: before?.id,
    scheduled: before && scheduled_for ? { enabled: true, scheduled_for } : undefined,
    wantsChangeInFires: sale.change_to_fires?.enabled,
  }
}
