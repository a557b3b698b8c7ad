import { formatInvoiceNumber, formatShortAmount, formatUsd } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toCents, toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { isCancelled } from '@/store/orders/orderStatus'
import type { JointOwner, Product } from '@/store/records'
import type { GiftLossMovement } from '@/store/stock/inventoryRecords'
import type { BackendCore } from '../server/backend.ts'
import { sumOf } from '../server/money.ts'
import { soldProductIn, storeIn } from '../server/stores.ts'
import type { StoredStore, StoredUser } from '../server/world.ts'
import { callsTo, deliver, noteSettled } from '../shell/inbox.ts'
import { chainOf, firstOf } from './corrections.ts'
import { discountOnItems, worthOfItems } from './orderPayment.ts'
import { linkedTo } from './stock.ts'
import type { StoredItem, StoredOrder } from './storedOrder.ts'

type News = 'sold' | 'undone'

const aboutThing = ({ slug }: StoredStore) => ({
  category: 'commerce',
  message_type: 'producto conjunto',
  metadata: { url: paths.store(slug) },
})

/**
 * The pieces that leave with an order, also as an option of another product: each may have an owner
 * of its own.
 */
const piecesOf = (store: StoredStore, { items }: StoredOrder) =>
  items.flatMap((item) => [
    { ...item, name: item.product_name, item },
    ...linkedTo(store, item).map((part) => ({
      ...part,
      name: `${soldProductIn(store, part.product_id)?.name}, con ${item.product_name}`,
      item: undefined,
    })),
  ])

const unitsOf = (pieces: ReturnType<typeof piecesOf>, id: string): number =>
  sumOf(
    pieces.filter(({ product_id }) => sameId(product_id, id)),
    ({ quantity }) => quantity,
  )

/** What the buyer paid for some units of a line. The owner's part is calculated from it. */
function paidFor({ invoice }: StoredOrder, item: StoredItem, units: number) {
  const sold = [{ ...item, quantity: units }]
  return formatUsd(worthOfItems(sold) - discountOnItems(sold, invoice))
}

/**
 * Tells the owners of things on consignment that one was sold, or that a sale was undone: they see
 * none of the store's screens. Each piece is reported once, however often its invoice is corrected.
 */
export function tellJointOwners(backend: BackendCore, order: StoredOrder, news: News): void {
  const { world } = backend
  const store = storeIn(world, order.store_id)
  const first = firstOf(world, order)
  const told = (first.told_owners ??= {})
  const others = chainOf(world, first).filter((one) => one !== order && !isCancelled(one.status))
  const linesFor = new Map<string, string[]>()
  const pieces = piecesOf(store, order)
  for (const id of new Set(pieces.map(({ product_id }) => String(product_id)))) {
    const before = told[id]?.units ?? 0
    // When a sale is undone, the news goes to the owners who read of it, even if the piece has new
    // owners since.
    const owners = before > 0 ? told[id]!.owners : (soldProductIn(store, id)?.conjunto_users ?? [])
    const now =
      news === 'sold'
        ? Math.max(before, unitsOf(pieces, id))
        : Math.min(before, Math.max(0, ...others.map((one) => unitsOf(piecesOf(store, one), id))))
    told[id] = { units: now, owners }
    let left = Math.abs(now - before)
    for (const { name, quantity, item } of pieces.filter((one) => sameId(one.product_id, id))) {
      const units = Math.min(left, quantity)
      left -= units
      if (units === 0) continue
      const paid = item ? ` · ${paidFor(order, item, units)}` : ''
      const line = `• ${formatShortAmount(units)} × ${name}${paid}`
      for (const owner of owners) {
        linesFor.set(String(owner.id), [...(linesFor.get(String(owner.id)) ?? []), line])
      }
    }
  }
  const did = news === 'sold' ? 'vendió' : 'anuló la venta de'
  for (const [ownerId, lines] of linesFor) {
    deliver(backend, ownerId, {
      title: `${store.name} ${did} un producto tuyo`,
      content: [
        ...lines,
        `Factura #${formatInvoiceNumber(order.invoice_number)}`,
        'Coordina con la tienda.',
      ],
      ...aboutThing(store),
      // The message comes read to an owner who sold the piece: it stays as a record, and doesn't
      // hide other news.
      is_read: news === 'sold' && ownerId === order.seller_id,
    })
  }
}

/** The joint owners of a product, except the person who acts. */
const othersOf = ({ conjunto_users }: Product, by: StoredUser): JointOwner[] =>
  (conjunto_users ?? []).filter(({ id }) => !sameId(id, by.id))

/**
 * Tells the owners of a thing that the store has deleted it or taken their name off it, as they
 * hear of no more sales.
 */
export function tellFormerOwners(
  backend: BackendCore,
  store: StoredStore,
  before: Product,
  by: StoredUser,
  owners: Product['conjunto_users'] = [],
): void {
  const left = toNumber(before.stock)
  const replaces = `former:${before.id}`
  // An owner whose name is put back reads no more that it was taken off.
  for (const { id } of owners ?? []) noteSettled(backend, replaces, String(id))
  for (const { id } of othersOf(before, by)) {
    if (owners?.some((one) => sameId(one.id, id))) continue
    deliver(backend, String(id), {
      title: `${store.name} ya no vende a tu nombre: ${before.name}`,
      content: `${left > 0 ? `Quedaban ${formatShortAmount(left)}. ` : ''}No te avisaremos de más ventas. Coordina con la tienda.`,
      ...aboutThing(store),
      replaces,
    })
  }
}

/**
 * Tells the owners of a thing that its price was lowered, as they earn less with it. When the price
 * is raised again, the message ends.
 */
export function tellOfLowerPrice(
  backend: BackendCore,
  store: StoredStore,
  before: Product,
  now: Product,
  by: StoredUser,
): void {
  const [price, last] = [toNumber(now.price_usdt), toNumber(before.price_usdt)]
  if (toCents(price) === toCents(last)) return
  const replaces = `price:${now.id}`
  for (const { id } of othersOf(now, by)) {
    const ownerId = String(id)
    const known_price = callsTo(backend.world, replaces, ownerId)[0]?.known_price ?? last
    if (toCents(price) >= toCents(known_price)) {
      noteSettled(backend, replaces, ownerId)
      continue
    }
    deliver(backend, ownerId, {
      title: `${store.name} bajó el precio de lo tuyo`,
      content: `• ${now.name}: ${formatUsd(price)}, antes ${formatUsd(known_price)}\nCoordina con la tienda.`,
      ...aboutThing(store),
      known_price,
      replaces,
    })
  }
}

/** Tells the owners of a thing that some of it was given away or lost, which no sale shows. */
export function tellOfGiftLoss(
  backend: BackendCore,
  store: StoredStore,
  product: Product,
  by: StoredUser,
  { qty, type }: Pick<GiftLossMovement, 'qty' | 'type'>,
): void {
  for (const { id } of othersOf(product, by)) {
    deliver(backend, String(id), {
      title: `${store.name} anotó ${type === 'gift' ? 'un regalo' : 'una pérdida'} de lo tuyo`,
      content: `• ${qty} × ${product.name}\nQuedan ${formatShortAmount(product.stock)}. Coordina con la tienda.`,
      ...aboutThing(store),
    })
  }
}
