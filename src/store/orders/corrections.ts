import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { Discounted } from '@/store/money/discount'
import { goodsKey } from '@/store/products/goodsKey'
import type { ProductModifier } from '@/store/records'
import type { AppointmentHold, DocFormEntry } from './cartRecords'
import { bsRatePaid, paidOf } from './orderMoney'
import type { Invoice } from './orderRecords'
import { overpaidFor } from './paymentsDue'

// What an invoice was sold at holds for the sale that corrects it. Till and back end both ask here, so that
// what is collected is what is invoiced.

interface Goods {
  id: WireId
  quantity: number
  modifiers: ProductModifier[]
  doc_forms?: DocFormEntry[]
  appointment?: AppointmentHold | null
}

/** Answers and appointments belong to the units that they were given for. */
export const isPlain = ({ doc_forms, appointment }: Goods): boolean =>
  !doc_forms?.length && !appointment

/** Goods at the price that they were sold or ordered for. */
interface PricedLine extends Pick<Goods, 'id' | 'quantity' | 'modifiers'> {
  price_usdt: number
}

export interface SoldLine extends PricedLine {
  name: string
  /** Its price holds its buyer's discount: none comes off it again. */
  holds_discount?: boolean
}

/** An invoice's lines at the prices that they were sold for. */
export function soldIn({
  items,
  payment_method: paid,
}: Pick<Invoice, 'items' | 'payment_method'>): SoldLine[] {
  const source = typeof paid === 'object' ? paid?.source : undefined
  const isFromShop = source === 'storefront' || source === 'global_cart_checkout'
  return (items ?? []).map((item) => ({
    id: item.product_id,
    name: item.product_name ?? item.name ?? 'Producto',
    price_usdt: toNumber(item.price_usdt),
    quantity: toNumber(item.quantity),
    modifiers: (item.modifiers ?? []).filter((one): one is ProductModifier => one !== null),
    holds_discount: item.holds_discount ?? isFromShop,
  }))
}

/** What an invoice was sold at. Whoever gives part of it back gets what that cost, and no less. */
export interface SoldTerms extends Discounted {
  lines: SoldLine[]
  /** Where it is brought, and what its buyer pays for that. */
  delivery: { address: string; fee: number } | null
  /** Bolívares per dollar. */
  bs: number | null
  customer_id: Invoice['customer_id']
  /** When its buyer wants it, if not at once. */
  scheduled_for?: string
  /** What the new sale counts again, in dollars. */
  paid?: number
  /** What its buyer has sent beyond that; it may have gone back already. */
  overpaid?: string
}

export function soldTermsOf(invoice: Invoice): SoldTerms {
  const { type, delivery_info: place, delivery_fee_usdt, scheduled_order } = invoice
  const fee = toNumber(delivery_fee_usdt)
  return {
    lines: soldIn(invoice),
    delivery: type === 'delivery' && place?.address ? { address: place.address, fee } : null,
    bs: bsRatePaid(invoice),
    customer_id: invoice.customer_id,
    discount_percentage: invoice.discount_percentage,
    scheduled_for: scheduled_order?.enabled ? scheduled_order.scheduled_for : undefined,
    paid: paidOf(invoice),
    overpaid: overpaidFor(invoice),
  }
}

/** What a sale is reckoned at besides its goods. */
interface Terms extends Discounted {
  bs: number | null
  /** To whom the discount is given. */
  customer_id: WireId | null
  address: string | null | undefined
  /** What bringing it there costs. */
  fee: number
}

/**
 * Today's terms, or as many of them as are asked about, with those that still hold of an invoice. To the
 * same place its goods get no dearer, though fewer of them may not be brought for nothing any more.
 */
export function termsWith<Today extends Partial<Terms>>(
  before: SoldTerms | null | undefined,
  today: Today,
): Today {
  if (!before) return today
  const { bs, delivery, customer_id, discount_percentage } = before
  const kept: Partial<Terms> = {}
  if (bs !== null) kept.bs = bs
  if (delivery && delivery.address === today.address && today.fee !== undefined) {
    kept.fee = Math.min(delivery.fee, today.fee)
  }
  if (sameId(customer_id, today.customer_id) && discount_percentage != null) {
    kept.discount_percentage = discount_percentage
  }
  return { ...today, ...kept }
}

/** What is known of units that were ordered or sold before. */
export interface EarlierTerms extends Pick<SoldLine, 'holds_discount'> {
  /** Without one, today's price counts. */
  price?: number
  /** Their table's guests have them. */
  isEaten?: boolean
}

/**
 * Parts ordered lines by whether their table's account holds them already, or the invoice that is
 * corrected.
 */
export function partedByPrice<Line extends Goods>(
  lines: readonly Line[],
  account: readonly PricedLine[],
  sold: readonly SoldLine[] = [],
): (EarlierTerms & { line: Line })[] {
  const known = [
    ...account.map((item) => ({ item, terms: { isEaten: true } })),
    ...sold.map((item) => ({ item, terms: { holds_discount: item.holds_discount } })),
  ].map(({ item, terms }) => ({
    key: goodsKey(item),
    terms: { ...terms, price: toNumber(item.price_usdt) },
    left: toNumber(item.quantity),
  }))
  return lines.flatMap((line) => {
    const parts: (EarlierTerms & { line: Line })[] = []
    let rest = line.quantity
    for (const item of isPlain(line) ? known : []) {
      const quantity = item.key === goodsKey(line) ? Math.min(rest, item.left) : 0
      if (quantity === 0) continue
      item.left -= quantity
      rest -= quantity
      parts.push({ line: { ...line, quantity }, ...item.terms })
    }
    return rest > 0 ? [...parts, { line: { ...line, quantity: rest } }] : parts
  })
}
