import { useSyncExternalStore } from 'react'
import { randomId, toCents } from '@/core/numbers'
import { discountOn, takesDiscount } from '@/store/money/discount'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import type { KnownRates } from '@/store/money/rates'
import { useKnownRates } from '@/store/money/useRates'
import { termsWith } from '@/store/orders/corrections'
import { partedByPrice } from '@/store/orders/soldLines'
import type { FoundCustomer } from '@/store/people/customers'
import type { PaymentMethodId } from '@/store/records'
import { createListeners } from '@/ui/listeners'
import { isStillTheirs, type PaidTable, type TableAccount, UNREAD_ACCOUNT } from './account'
import { type Cart, isSameGoods, subtotalOf, without } from './cart'
import type { Correction } from './correction'

/** A delivery's address always comes with the fee that was quoted for it. */
export interface PosDeliverySetting {
  address: string
  link: string
  fee: number
}

/** Everything that belongs to one customer's invoice. It is set aside or cleared as a whole. */
export interface Sale {
  /** Tells this sale from the next one, which may hold the same lines. */
  saleKey: string
  cart: Cart
  table_label: string
  account: TableAccount
  customerName: string
  customerPhone: string
  customerEmail: string
  customerCI: string
  selectedCustomer: FoundCustomer | null
  /** The amounts as they were typed. */
  payments: Record<PaymentMethodId, string>
  /** The amounts that "Insertar monto total" put in. They are right for one total only. */
  inserted: readonly PaymentMethodId[]
  transferReference: string
  tronHash: string
  giveChangeInFires: boolean
  delivery: PosDeliverySetting | null
  /** Set when the sale charges an invoice's goods again. */
  correction: Correction | null
}

export const NO_PAYMENTS = Object.fromEntries(
  PAYMENT_METHODS.map(({ id }) => [id, '']),
) as Sale['payments']

/** The fields of a sale to this customer, or to nobody. */
export const soldTo = (customer: FoundCustomer | null) => ({
  selectedCustomer: customer,
  customerName: customer?.full_name ?? '',
  customerPhone: customer?.phone ?? '',
  customerEmail: customer?.email ?? '',
  customerCI: customer?.ci_full ?? '',
})

export type Guests = Pick<Sale, keyof ReturnType<typeof soldTo> | 'delivery'>

/** A sale's customer and delivery. */
export const guestsOf = (sale: Guests): Guests => ({
  selectedCustomer: sale.selectedCustomer,
  customerName: sale.customerName,
  customerPhone: sale.customerPhone,
  customerEmail: sale.customerEmail,
  customerCI: sale.customerCI,
  delivery: sale.delivery,
})

/** The fields that belong to the lines of a cart, emptied: they go with the last line. */
export const nothingEntered = () => ({
  saleKey: randomId(),
  payments: NO_PAYMENTS,
  inserted: [],
  transferReference: '',
  tronHash: '',
  giveChangeInFires: false,
  delivery: null,
  correction: null,
})

export const newSale = (table_label: string): Sale => ({
  cart: [],
  table_label,
  account: UNREAD_ACCOUNT,
  ...soldTo(null),
  ...nothingEntered(),
})

/** Whether a sale is separate from its table's account. It also is while that hasn't been read yet. */
export const isApart = ({ account }: Sale): boolean => account.version === null

/** Whether a sale has lines that are on no table's account, and so are saved nowhere else. */
export const hasAdded = ({ cart, account }: Sale): boolean =>
  without(cart, account.lines).length > 0

/** Whether `open`, the charge without an answer, belongs to this sale. Then the sale may be paid. */
export const isOpenSale = ({ saleKey }: Partial<Sale>, open: PaidTable | undefined): boolean =>
  open !== undefined && open.saleKey === saleKey

/**
 * The table that a sale is for. A correction goes to its invoice's table until it joins a table's account.
 */
export const tableOf = (sale: Sale): string =>
  (isApart(sale) ? sale.correction?.table : null) ?? sale.table_label

export const isBegun = (sale: Sale): boolean =>
  sale.cart.length > 0 || Boolean(sale.customerName || sale.customerPhone || sale.selectedCustomer)

/**
 * Whether the next order at a table has begun since a payment. `left` is what the payment left
 * on the counter: nothing, or the rest of the table's account.
 */
export const isNextOrder = (left: Sale, now: Sale): boolean =>
  now.table_label === left.table_label &&
  now.cart.length > 0 &&
  (hasAdded(now) || (now.saleKey !== left.saleKey && !isStillTheirs(left.account, now.account)))

/** What the customer's discount takes off these lines. */
export function discountOf({ selectedCustomer, account, correction }: Sale, lines: Cart): number {
  const parts = partedByPrice(lines, account.lines, correction?.terms?.lines)
  const full = parts.filter(takesDiscount).map(({ line }) => line)
  return discountOn(subtotalOf(full), selectedCustomer)
}

/** What these lines cost the sale's customer. */
export const goodsTotalOf = (sale: Sale, lines: Cart): number =>
  toCents(subtotalOf(lines) - discountOf(sale, lines)) / 100

/** The customer with this sale's discount: the buyer of a corrected invoice keeps that of its day. */
export function withDiscountOf({ correction }: Sale, customer: FoundCustomer): FoundCustomer {
  const { id: customer_id, discount_percentage } = customer
  const terms = termsWith(correction?.terms, { customer_id, discount_percentage })
  return { ...customer, discount_percentage: terms.discount_percentage }
}

export const totalOf = (sale: Sale): number =>
  goodsTotalOf(sale, sale.cart) + (sale.delivery?.fee ?? 0)

/** The sale without amounts that were entered for other lines: with them, it looks paid. */
function withoutLeftovers(sale: Sale, before: Sale): Sale {
  if (sale.saleKey !== before.saleKey) return sale
  if (sale.cart.length === 0 && before.cart.length > 0) return { ...sale, ...nothingEntered() }
  if (sale.inserted.length === 0 || totalOf(sale) === totalOf(before)) return sale
  const payments = { ...sale.payments }
  for (const field of sale.inserted) payments[field] = ''
  return { ...sale, payments, inserted: [] }
}

/**
 * Holds the sale on the screen. It lives outside React, so that a tap redraws only the order and
 * never the catalogue, and so that a late answer finds the sale as it is by then.
 */
export function createCounter(begun: Sale) {
  let sale = begun
  let warnings = 0
  const { watch, tell } = createListeners()
  return {
    sale: () => sale,
    /** Called when somebody has to look at the order. Earlier presses then no longer charge or save it. */
    warn() {
      warnings++
    },
    /**
     * Called at a press. Gives the sale that was on the screen, and tells later how much of it still holds.
     */
    press() {
      const [seen, warned] = [sale, warnings]
      /** The same sale is still on the counter: an answer may be written into it. */
      const isHere = () => sale.saleKey === seen.saleKey
      /** Nobody has to look at the order first: its table may be saved, even if the total has changed. */
      const isWanted = () => isHere() && warnings === warned
      /** The goods and the total are the same, too: money may be taken. */
      const isUnchanged = () =>
        isWanted() &&
        toCents(totalOf(sale)) === toCents(totalOf(seen)) &&
        isSameGoods(sale.cart, seen.cart)
      return { sale: seen, isHere, isWanted, isUnchanged }
    },
    change(changes: Partial<Sale> | ((now: Sale) => Partial<Sale>)) {
      const next = typeof changes === 'function' ? changes(sale) : changes
      sale = withoutLeftovers({ ...sale, ...next }, sale)
      tell()
    },
    watch,
  }
}

export type Counter = ReturnType<typeof createCounter>

export const useSale = ({ watch, sale }: Counter): Sale => useSyncExternalStore(watch, sale)

/** The rates that the sale on the counter is paid by. */
export function useSaleRates({ watch, sale }: Counter): KnownRates {
  const today = useKnownRates()
  const terms = useSyncExternalStore(watch, () => sale().correction?.terms)
  return termsWith(terms, today)
}
