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

/** The currencies that a store takes. Its settings count; a line is used without them, and may be older. */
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
 * The ways to pay that every store takes. Fires only buy products that are sold for them, and
 * no delivery. Transfers are left out: each goes to one store, whose own payment has the
 * account and asks for the reference.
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

/** One store's order. Its fee is sent once: as a line if it was accepted as one, otherwise beside them. */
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
