import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import type { CartLine } from '@/store/orders/cartRecords'
import type { BulkOrder } from '@/store/orders/orderRecords'
import { sumOfLines } from '@/store/products/prices'
import type { Basket } from '../checkout/basket'
import type { StoreBasket } from './useBaskets'

const currenciesOf = ({ store_display_currencies }: CartLine): string[] =>
  store_display_currencies ?? ['usdt']

/** The currencies that every store in the cart shows, in the order of the first one. */
export const commonCurrencies = ([first, ...others]: readonly CartLine[]): string[] =>
  first
    ? currenciesOf(first).filter((currency) =>
        others.every((line) => currenciesOf(line).includes(currency)),
      )
    : []

/**
 * The ways to pay that suit every store at once. Fires buy only what is sold for them: no delivery.
 * A transfer goes to one store, whose own payment says where to and asks for its reference.
 */
export const commonMethods = (
  baskets: readonly Pick<StoreBasket, 'lines' | 'fee' | 'currencies'>[],
) => {
  const lines = baskets.flatMap((basket) => basket.lines)
  const takesFires =
    lines.every(({ product }) => product.accepts_fires) && baskets.every(({ fee }) => fee === 0)
  const currencies = commonCurrencies(lines).filter(
    (one) =>
      (takesFires || one !== 'fires') &&
      // A line may be older than its store's settings.
      baskets.every((basket) => basket.currencies?.includes(one) ?? true),
  )
  return PAYMENT_METHODS.filter(
    ({ currency, comesWith }) => currencies.includes(currency) && comesWith !== 'acceptance',
  )
}

/** A fee travels once: as a line where it was accepted as one, else beside the lines. */
export const toBulkOrder = ({
  storeId,
  lines,
  deliveryLine,
  fee,
  total,
  address,
  coords,
}: Basket): BulkOrder => ({
  store_id: storeId,
  subtotal_usdt: sumOfLines(lines),
  delivery_fee_usdt: deliveryLine ? 0 : fee,
  total_usdt: total,
  items: lines,
  delivery_info: address ? { address, coords: coords ?? undefined } : null,
})
