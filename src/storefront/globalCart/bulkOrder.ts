import { toCents } from '@/core/numbers'
import type { BulkOrder } from '@/store/orderRecords'
import { PAYMENT_METHODS } from '@/store/paymentMethods'
import type { CartLine, CartStoreGroup, DeliveryLocation } from '@/store/cartRecords'

const currenciesOf = ({ store_display_currencies }: CartLine): string[] =>
  store_display_currencies ?? ['usdt']

/** The currencies that every store in the cart shows, in the order of the first one. */
export const commonCurrencies = ([first, ...others]: readonly CartLine[]): string[] =>
  first
    ? currenciesOf(first).filter((currency) =>
        others.every((line) => currenciesOf(line).includes(currency)),
      )
    : []

/** The ways to pay that suit every store at once. */
export const commonMethods = (cart: readonly CartLine[]) => {
  const currencies = commonCurrencies(cart)
  return PAYMENT_METHODS.filter(({ currency }) => currencies.includes(currency))
}

const placeOf = (location: DeliveryLocation | null): BulkOrder['delivery_info'] =>
  typeof location === 'string' ? (location ? { address: location } : null) : location

export function toBulkOrder(
  { store_id, subtotal, items }: CartStoreGroup,
  location: DeliveryLocation | null,
  fee: number | null | undefined,
  client_request_id: string,
): BulkOrder {
  const delivery_fee_usdt = fee ?? 0
  return {
    store_id,
    subtotal_usdt: subtotal,
    delivery_fee_usdt,
    total_usdt: toCents(subtotal + delivery_fee_usdt) / 100,
    items,
    delivery_info: placeOf(location),
    client_request_id,
  }
}
