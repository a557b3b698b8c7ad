import type { OgtOffer } from '@/store/orders/orderRecords'
import type { Product } from '@/store/records'
import { basePriceUsd, unitPriceUsd } from './prices'

/** The price of one unit with an offer, in dollars. It is never above the price without one. */
export function offeredPriceUsd(
  product: Product,
  {
    price_override_usdt: unit_price_override_usdt,
    discount_percent,
  }: Pick<OgtOffer, 'price_override_usdt' | 'discount_percent'>,
): number {
  const offered = unitPriceUsd(product, [], { unit_price_override_usdt, discount_percent })
  return Math.min(offered, basePriceUsd(product))
}
