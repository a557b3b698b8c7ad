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

/** An address never travels without the fee that was quoted for it. */
export interface PosDeliverySetting {
  address: string
  link: string
  fee: number
}

/** Everything that belongs to one customer's invoice, so that all of it is set aside or cleared together. */
export interface Sale {
  /** Tells it from the next one, which may hold the same lines. */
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
  /** The amounts that "Insertar monto total" put in: they are true for one total only. */
  inserted: readonly PaymentMethodId[]
  transferReference: string
  tronHash: string
  giveChangeInFires: boolean
  delivery: PosDeliverySetting | null
  /** The invoice whose goods it charges anew. */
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

/** Whom a sale is for and where it goes, as far as that was said. */
export const guestsOf = (sale: Guests): Guests => ({
  selectedCustomer: sale.selectedCustomer,
  customerName: sale.customerName,
  customerPhone: sale.customerPhone,
  customerEmail: sale.customerEmail,
  customerCI: sale.customerCI,
  delivery: sale.delivery,
})

/** What is entered for the lines of a cart, and goes with them. */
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

/** Not part of its table's account: an invoice of its own, or the account hasn't been read yet. */
export const isApart = ({ account }: Sale): boolean => account.version === null

/** Something on it is on no table's account yet, and found nowhere else. */
export const hasAdded = ({ cart, account }: Sale): boolean =>
  without(cart, account.lines).length > 0

/** Whether `open`, the charge without an answer yet, is this sale's: it may be paid. */
export const isOpenSale = ({ saleKey }: Partial<Sale>, open: PaidTable | undefined): boolean =>
  open !== undefined && open.saleKey === saleKey

/** Once it has joined a table's account it is for those who sit there. */
export const tableOf = (sale: Sale): string =>
  (isApart(sale) ? sale.correction?.table : null) ?? sale.table_label

export const isBegun = (sale: Sale): boolean =>
  sale.cart.length > 0 || Boolean(sale.customerName || sale.customerPhone || sale.selectedCustomer)

/**
 * Whether the next order has begun at that table since a payment, which left nothing on the counter, or the
 * table's rest.
 */
export const isNextOrder = (left: Sale, now: Sale): boolean =>
  now.table_label === left.table_label &&
  now.cart.length > 0 &&
  (hasAdded(now) || (now.saleKey !== left.saleKey && !isStillTheirs(left.account, now.account)))

/** What the sale's customer pays less for these lines. */
export function discountOf({ selectedCustomer, account, correction }: Sale, lines: Cart): number {
  const parts = partedByPrice(lines, account.lines, correction?.terms?.lines)
  const full = parts.filter(takesDiscount).map(({ line }) => line)
  return discountOn(subtotalOf(full), selectedCustomer)
}

/** What these lines cost the sale's customer. */
export const goodsTotalOf = (sale: Sale, lines: Cart): number =>
  toCents(subtotalOf(lines) - discountOf(sale, lines)) / 100

/** Whoever bought what is corrected has the discount of that day; anybody else their own. */
export function withDiscountOf({ correction }: Sale, customer: FoundCustomer): FoundCustomer {
  const { id: customer_id, discount_percentage } = customer
  const terms = termsWith(correction?.terms, { customer_id, discount_percentage })
  return { ...customer, discount_percentage: terms.discount_percentage }
}

export const totalOf = (sale: Sale): number =>
  goodsTotalOf(sale, sale.cart) + (sale.delivery?.fee ?? 0)

/** A sale without what was entered for other lines: the next customer must not be "paid" by it. */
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
    /** Somebody has to look at the order, so nothing that was pressed before is charged or saved. */
    warn() {
      warnings++
    },
    /** Taken at a press: the sale that was in sight, and what tells later how much of it still holds. */
    press() {
      const [seen, warned] = [sale, warnings]
      /** It is still on the counter: an answer may be written into it. */
      const isHere = () => sale.saleKey === seen.saleKey
      /** Nobody has to look at it first: its table may be saved, whatever its bill is by now. */
      const isWanted = () => isHere() && warnings === warned
      /** Its bill is the same, too: money may be taken. */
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
