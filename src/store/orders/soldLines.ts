import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { goodsKey } from '@/store/products/goodsKey'
import type { ProductModifier } from '@/store/records'
import type { AppointmentHold, DocFormEntry, TravelBooking } from './cartRecords'
import type { Invoice } from './orderRecords'
import { sourceOf } from './paymentIn'

interface Goods {
  id: WireId
  quantity: number
  modifiers: ProductModifier[]
  doc_forms?: DocFormEntry[]
  appointment?: AppointmentHold | null
}

/** Whether a line has neither answers nor an appointment: those belong to its own units. */
export const isPlain = ({ doc_forms, appointment }: Goods): boolean =>
  !doc_forms?.length && !appointment

/** Goods at the price that they were sold or ordered for. */
interface PricedLine extends Pick<Goods, 'id' | 'quantity' | 'modifiers'> {
  price_usdt: number
}

export interface SoldLine extends PricedLine {
  name: string
  /** The price already includes the buyer's discount. */
  holds_discount?: boolean
  /** The trip that was sold: the product may stand for the next departure by now. */
  trip?: TravelBooking['metadata']
}

/** An invoice's lines at the prices that they were sold for. */
export function soldIn(invoice: Pick<Invoice, 'items' | 'payment_method'>): SoldLine[] {
  const source = sourceOf(invoice)
  const isFromShop = source === 'storefront' || source === 'global_cart_checkout'
  return (invoice.items ?? []).map((item) => ({
    id: item.product_id,
    name: item.product_name ?? item.name ?? 'Producto',
    price_usdt: toNumber(item.price_usdt),
    quantity: toNumber(item.quantity),
    modifiers: (item.modifiers ?? []).filter((one): one is ProductModifier => one !== null),
    holds_discount: item.holds_discount ?? isFromShop,
    trip: item.travel_booking?.metadata,
  }))
}

/** What is known of units that were ordered or sold before. */
export interface EarlierTerms extends Pick<SoldLine, 'holds_discount' | 'trip'> {
  /** Without it, today's price counts. */
  price?: number
  /** The guests at the table already have them. */
  isEaten?: boolean
}

/**
 * Splits ordered lines into units that the table's account or the corrected invoice already holds, which keep
 * their price, and new ones.
 */
export function partedByPrice<Line extends Goods>(
  lines: readonly Line[],
  account: readonly PricedLine[],
  sold: readonly SoldLine[] = [],
): (EarlierTerms & { line: Line })[] {
  const known = [
    ...account.map((item) => ({ item, terms: { isEaten: true } })),
    ...sold.map((item) => {
      const { holds_discount, trip } = item
      return { item, terms: { holds_discount, trip } }
    }),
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
