import type { Request } from 'express'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { Order, OrderItem } from '@/store/orders/orderRecords'
import { buyerOf, isCancelled, isSale } from '@/store/orders/orderStatus'
import { goodsKey } from '@/store/products/goodsKey'
import { wordsOf } from '../documents/documentPages.ts'
import type { Backend } from '../server/backend.ts'
import { cents, sumOf } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { endOf, startOf } from '../server/storeDays.ts'
import { storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { awaitsDriver } from '../transport/callDrivers.ts'
import { correctedIn, correctionOf } from '../transport/corrections.ts'
import { ordersWithReferenceOf } from './sharedReference.ts'
import { isAccepted, type StoredOrder } from './storedOrder.ts'

export const orderIn = ({ orders }: World, orderId: unknown): StoredOrder =>
  orders.find(({ id }) => id === orderId) ?? refuse(404, 'Pedido no encontrado')

/** An order is its buyer's, its payer's and the store's; a guest's is for whoever has its link. */
export function checkReader(backend: Backend, req: Request, order: StoredOrder): void {
  const reader = backend.visitorOf(req)
  const { user_id, amount = 0 } = order.fires_paid ?? {}
  const payerId = amount > 0 ? user_id : undefined
  if (!order.customer_id || (reader && [order.customer_id, payerId].includes(reader.id))) return
  if (!reader) refuse(401, 'Inicia sesión para ver este pedido')
  if (!backend.worksAt(reader, order.store_id)) refuse(403, 'Este pedido es de otra persona')
}

interface Period {
  from?: string | null
  to?: string | null
}

/** A store's orders between two instants or days, both included, newest first. */
export function ordersOf(
  { orders }: World,
  storeId: WireId,
  { from, to }: Period = {},
  momentOf = ({ created_at }: StoredOrder) => created_at,
): StoredOrder[] {
  const start = from ? startOf(from) : ''
  const end = to ? endOf(to) : '~'
  return orders
    .filter(
      (one) => sameId(one.store_id, storeId) && momentOf(one) >= start && momentOf(one) <= end,
    )
    .toReversed()
    .toSorted((a, b) => Number(momentOf(a) < momentOf(b)) - Number(momentOf(a) > momentOf(b)))
}

const countedAt = ({ paid_at, created_at }: StoredOrder) => paid_at ?? created_at

/**
 * As the cash box counts them: money lies in the drawer of the shift that took it, and goes out of
 * that of the shift which gives it back. So no later void changes a closing that was printed.
 */
export function ordersInShift(
  world: World,
  storeId: WireId,
  { from, to }: { from: string; to?: string | null },
) {
  const start = startOf(from)
  const end = to ? endOf(to) : '~'
  const isPaid = ({ payment_status }: StoredOrder) => payment_status === 'paid'
  const isCounted = (order: StoredOrder) => isPaid(order) || order.parts !== undefined
  const taken = ordersOf(world, storeId, { from, to }, countedAt).map((order) =>
    isCounted(order) && (order.undone_at ?? '') > end
      ? { ...order, status: 'completed' as const }
      : order,
  )
  const returned = ordersOf(world, storeId, { from, to }, ({ undone_at = '' }) => undone_at).filter(
    (order) => isPaid(order) && countedAt(order) < start,
  )
  const sales = taken.filter(isSale)
  const isIn = (at = '') => at >= start && at <= end
  // An order's parts are in the sum that it is counted with, or went back when it was undone.
  const inParts = world.orders.filter((one) => one.parts && sameId(one.store_id, storeId))
  const parts = inParts.flatMap(({ id, parts: all = [], undone_at }) => {
    const has = (orders: StoredOrder[]) => orders.some((one) => one.id === id)
    const isSettled = has(sales) || (isIn(undone_at) && !has(returned))
    const came = all.filter(({ at }) => isIn(at))
    return [
      ...came.map(({ paid }) => ({ paid, sign: 1 })),
      ...(isSettled ? all : []).map(({ paid }) => ({ paid, sign: -1 })),
    ]
  })
  return { orders: [...taken, ...returned], sales, returned, parts }
}

export const totalOf = (orders: readonly Order[]) => sumOf(orders, ({ total_usdt }) => total_usdt)

export const bolivarsOf = (orders: readonly StoredOrder[]) =>
  sumOf(orders, (order) => toNumber(order.total_bsv) || cents(order.total_usdt * order.rates.bs))

/** Rounded sale by sale, so that it comes to the same however the sales are grouped. */
export const commissionOn = (sales: readonly StoredOrder[]) =>
  sumOf(sales, (sale) => cents((sale.total_usdt * sale.commission_percentage) / 100))

function percentageOf(world: World, storeId: WireId, userId: string): number {
  const { settings } = storeIn(world, storeId)
  const { by_user, by_role, default: usual } = settings?.seller_commissions ?? {}
  // Who has left keeps their share of what they sold, whoever corrects it.
  const role = world.staff.find(
    ({ store_id, user_id }) => sameId(store_id, storeId) && user_id === userId,
  )?.role
  return toNumber(by_user?.[userId] ?? by_role?.[role ?? ''] ?? usual)
}

/**
 * What the staff earns with a sale, by the store's percentages of this moment: who cuts the hair, not who
 * stands at the till. Where one cuts and another does the nails, each earns with their own, and who sells it
 * with the rest.
 */
export function staffSharesOf(
  world: World,
  sale: Pick<StoredOrder, 'store_id' | 'served_by' | 'seller_id' | 'total_usdt' | 'items'>,
): Record<string, number> {
  const { store_id, served_by = [], seller_id, total_usdt: total, items } = sale
  const worthOf = (lines: readonly OrderItem[]) =>
    sumOf(lines, ({ price_usdt, quantity }) => toNumber(price_usdt) * toNumber(quantity))
  const given = served_by.flatMap(({ product_id, user_id }) => {
    const lines = items.filter((one) => sameId(one.product_id, product_id))
    const units = sumOf(lines, ({ quantity }) => toNumber(quantity))
    return units > 0 ? { user_id, part: worthOf(lines) / units / (worthOf(items) || 1) } : []
  })
  const attendants = new Set(given.map(({ user_id }) => user_id))
  const [only = seller_id] = attendants
  const parts =
    attendants.size > 1
      ? [...given, { user_id: seller_id, part: 1 - sumOf(given, ({ part }) => part) }]
      : [{ user_id: only, part: 1 }]
  const shares: Record<string, number> = {}
  for (const { user_id, part } of parts) {
    if (!user_id) continue
    const share = (total * part * percentageOf(world, store_id, user_id)) / 100
    shares[user_id] = cents((shares[user_id] ?? 0) + share)
  }
  return shares
}

export const staffShareIn = ({ staff_shares = {} }: StoredOrder): number =>
  sumOf(Object.values(staff_shares), (share) => share)

export const goodsOf = ({ product_id: id, modifiers }: OrderItem): string =>
  goodsKey({ id, modifiers })

/** What was answered for a line itself. */
export const ownFormsOf = ({ documents }: World, { id }: OrderItem) =>
  documents.filter(({ order_item_id }) => sameId(order_item_id, id))

/**
 * The lines of an order that go on in a line of the one that corrects it: those of the same goods or, if these
 * have another flavour now, what is left of the product.
 */
export function linesBefore(
  world: World,
  { items: before }: StoredOrder,
  { items: after }: StoredOrder,
  item: OrderItem,
): OrderItem[] {
  const isIn = (items: OrderItem[], line: OrderItem) =>
    items.some((one) => goodsOf(one) === goodsOf(line))
  const isMeant = (one: OrderItem) =>
    isIn(before, item)
      ? goodsOf(one) === goodsOf(item)
      : sameId(one.product_id, item.product_id) && !(isIn(before, one) && isIn(after, one))
  // Whatever the till has asked for anew needs them least.
  const meant = after.filter(isMeant)
  const unasked = meant.filter((one) => ownFormsOf(world, one).length === 0)
  const bearers = unasked.length > 0 ? unasked : meant
  const at = bearers.indexOf(item)
  if (at < 0) return []
  // Each has one of its own. Where fewer are left, the last one takes the others too.
  return before.filter(isMeant).slice(at, item === bearers.at(-1) ? undefined : at + 1)
}

/** The document itself is made once it is paid: too late for a cake that is paid at the door. */
function formsOf(world: World, order: StoredOrder, item: OrderItem): World['documents'] {
  const own = ownFormsOf(world, item)
  const before = correctedIn(world, order)
  if (own.length > 0 || !before) return own
  return linesBefore(world, before, order, item).flatMap((one) => formsOf(world, before, one))
}

/** Who mends a name at the till has no photo at hand: the one that its buyer sent along stays. */
function photosFor(world: World, order: StoredOrder, item: OrderItem): string[] {
  const photos = formsOf(world, order, item).flatMap(({ photo_url }) => photo_url ?? [])
  const before = correctedIn(world, order)
  if (photos.length > 0 || !before) return photos
  return linesBefore(world, before, order, item).flatMap((one) => photosFor(world, before, one))
}

/** What a line's buyer has written for who makes it, and where the photos lie that they sent along. */
export function enteredFor(
  world: World,
  order: StoredOrder,
  item: OrderItem,
): Pick<OrderItem, 'answers' | 'photos'> {
  const forms = formsOf(world, order, item)
  return {
    answers: forms.flatMap(({ template, answers }) => wordsOf(template, answers)),
    photos: photosFor(world, order, item),
  }
}

/**
 * The number of the invoice that counts in an order's place. A sale by QR, which nobody may ever pay, does so
 * only once that order is cancelled.
 */
export function countedAs(world: World, order: StoredOrder): number | undefined {
  const next = correctionOf(world, order)
  const isCounted = next && (isCancelled(order.status) || isAccepted(next))
  return isCounted ? next.invoice_number : undefined
}

/** Whether what came for an order counted in one that corrects it, or what corrects that, when it ended. */
export const passesMoneyOn = (world: World, { id, undone_at }: StoredOrder): boolean =>
  world.orders.some(
    (next) =>
      next.corrects === id &&
      next.takes_over &&
      (!next.undone_at ||
        (undone_at !== undefined && undone_at < next.undone_at) ||
        passesMoneyOn(world, { ...next, undone_at })),
  )

/** Whom a store's lists name: by their phone, who has only the name that they were given. */
export const calledBy = ({ invoice: { customer } }: StoredOrder): string | undefined =>
  buyerOf({ customer_name: customer?.name, customer }) || undefined

/** An order as the lists give it: its customer, seller and delivery flattened into the row. */
export function toListed(world: World, order: StoredOrder): Order {
  const { orderBills } = world
  const {
    invoice,
    audit: _audit,
    parts: _parts,
    bolivars: _bolivars,
    change_fires_due: _due,
    fires_paid: _paid,
    kept_by_staff: _kept,
    staff_shares: _shares,
    served_by: _attendants,
    handed_over_by: _hands,
    is_desk_reminded: _reminded,
    takes_over: _taken,
    commission_percentage: _share,
    is_corrected,
    ...listed
  } = order
  const bill = orderBills.find(({ order_id }) => order_id === order.id)
  return {
    ...listed,
    // Lists have thousands of rows, each of which would be looked for among all orders.
    corrected_by: is_corrected ? countedAs(world, order) : undefined,
    // What was paid afterwards, at its door or by a slip, counts nowhere else.
    money_passed_on:
      (is_corrected && order.payment_status !== 'paid' && passesMoneyOn(world, order)) || undefined,
    same_reference: ordersWithReferenceOf(world, order),
    items: order.items.map((item) => ({
      ...item,
      name: item.product_name,
      ...enteredFor(world, order, item),
    })),
    // Its store would count on a driver whom nobody has found yet.
    transport_status: order.transport_status ?? (awaitsDriver(world, order) ? 'open' : undefined),
    table_number: invoice.table_number,
    customer_name: calledBy(order),
    customer_ci: invoice.customer?.ci,
    seller_display_name: invoice.seller?.name,
    seller_username: invoice.seller?.username,
    delivery_info: invoice.delivery_info,
    delivery_address: invoice.delivery_info?.address,
    pickup_photo_url: invoice.pickup_photo_url,
    delivery_photo_url: invoice.delivery_photo_url,
    ...(bill && {
      qr_session_id: bill.id,
      qr_expires_at: new Date(bill.expires_at).toISOString(),
      total_fires: bill.total_fires,
    }),
  }
}
