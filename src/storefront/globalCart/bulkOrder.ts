import { PAYMENT_METHODS, paymentMethodOptions } from '@/store/money/paymentMethods'
import type { BulkOrder } from '@/store/orders/orderRecords'
import { sumOfLines } from '@/store/products/prices'
import type { PaymentMethodId } from '@/store/records'
import { displayCurrenciesOf } from '@/store/storeTraits'
import type { Basket } from '../checkout/basket'
import { deliveryInfoOf } from '../checkout/deliveryPlace'
import type { StoreBasket } from './useBaskets'

type PaidBasket = Pick<StoreBasket, 'lines' | 'fee' | 'store'>

const shared = ([first = [], ...others]: readonly (readonly string[])[]): string[] =>
  first.filter((one) => others.every((list) => list.includes(one)))

/** A line may be older than its store's settings, or come from a page that doesn't know them. */
const currenciesOf = ({ store, lines }: PaidBasket): string[] =>
  store
    ? displayCurrenciesOf(store.settings)
    : shared(lines.map(({ store_display_currencies }) => store_display_currencies ?? ['usdt']))

/** The currencies that every store in the cart shows, in the order of the first one. */
export const commonCurrencies = (baskets: readonly PaidBasket[]): string[] =>
  shared(baskets.map(currenciesOf))

export const takesMethod = (basket: PaidBasket, method: PaymentMethodId): boolean =>
  paymentMethodOptions(basket.store?.settings, currenciesOf(basket)).some(({ id }) => id === method)

/**
 * The ways to pay that suit every store at once. Fires buy only what is sold for them: no delivery.
 * A transfer goes to one store, whose own payment says where to and asks for its reference.
 */
export const commonMethods = (baskets: readonly PaidBasket[]) => {
  const takesFires = baskets.every(
    ({ lines, fee }) => fee === 0 && lines.every(({ product }) => product.accepts_fires),
  )
  return PAYMENT_METHODS.filter(
    ({ id, comesWith }) =>
      comesWith !== 'acceptance' &&
      (takesFires || id !== 'fires') &&
      baskets.every((basket) => takesMethod(basket, id)),
  )
}

/** A fee travels once: as a line where it was accepted as one, else beside the lines. */
export const toBulkOrder = ({
  storeId,
  lines,
  deliveryLine,
  fee,
  total,
  place,
}: Basket): BulkOrder => ({
  store_id: storeId,
  subtotal_usdt: sumOfLines(lines),
  delivery_fee_usdt: deliveryLine ? 0 : fee,
  total_usdt: total,
  items: lines,
  delivery_info: deliveryInfoOf(place),
})
