import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type { Invoice, Order } from '@/store/orders/orderRecords'
import { goodsKey } from '@/store/products/goodsKey'
import type { ProductModifier } from '@/store/records'
import type { PosCartLine, TableCartItem } from './tillRecords'

interface Goods extends Pick<PosCartLine, 'doc_forms' | 'appointment'> {
  id: WireId
  quantity: number
  modifiers: ProductModifier[]
}

/** Answers and appointments belong to the units that they were given for. */
export const isPlain = ({ doc_forms, appointment }: Goods): boolean =>
  !doc_forms?.length && !appointment

export type SoldLine = Pick<
  PosCartLine,
  'id' | 'name' | 'price_usdt' | 'quantity' | 'modifiers' | 'holds_discount'
>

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

/** The number of the invoice that a sale corrects, which counts as well until it is voided. */
export const correctedIn = ({ payment_method: paid }: Pick<Order, 'payment_method'>) =>
  typeof paid === 'object' ? paid?.meta?.corrects : undefined

/** The delivery that an invoice has, with what its buyer pays for it. */
export function deliveryIn({
  type,
  delivery_info,
  delivery_fee_usdt,
}: Pick<Invoice, 'type' | 'delivery_info' | 'delivery_fee_usdt'>) {
  const address = delivery_info?.address
  return type === 'delivery' && address ? { address, fee: toNumber(delivery_fee_usdt) } : null
}

/** To the same place it gets no dearer, though the smaller order may not be brought for nothing any more. */
export const feeWith = (
  earlier: ReturnType<typeof deliveryIn> | undefined,
  address: string | null | undefined,
  today: number,
): number => (earlier && earlier.address === address ? Math.min(earlier.fee, today) : today)

/** What is known of units that were ordered or sold before. */
export interface EarlierTerms extends Pick<PosCartLine, 'holds_discount'> {
  /** Without one, today's price counts. */
  price?: number
  /** Their table's guests have them. */
  isEaten?: boolean
}

/**
 * Parts ordered lines by whether their table's account holds them already, or the invoice that is
 * corrected. Till and back end both ask here, so that what is collected is what is invoiced.
 */
export function partedByPrice<Line extends Goods>(
  lines: readonly Line[],
  account: readonly TableCartItem[],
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
