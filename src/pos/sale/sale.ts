import { useSyncExternalStore } from 'react'
import { randomId } from '@/core/numbers'
import type { PosPaymentFields } from '@/store/orders/orderRecords'
import type { FoundCustomer } from '@/store/people/customers'
import { type Cart, subtotalOf } from './cart'

/** An address never travels without the fee that was quoted for it. */
export interface PosDeliverySetting {
  address: string
  link: string
  fee: number
}

/** A table's account as this device last read or wrote it. */
export interface TableAccount {
  lines: Cart
  /** Null until it has been read. */
  version: number | null
}

export const UNREAD_ACCOUNT: TableAccount = { lines: [], version: null }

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
  payments: PosPaymentFields
  transferReference: string
  tronHash: string
  giveChangeInFires: boolean
  delivery: PosDeliverySetting | null
}

export const NO_PAYMENTS: PosPaymentFields = {
  bs_cash: '',
  bs_pos: '',
  bs: '',
  cash_usdt: '',
  usdt_tron: '',
  fires: '',
}

/** The fields of a sale to this customer, or to nobody. */
export const soldTo = (customer: FoundCustomer | null) => ({
  selectedCustomer: customer,
  customerName: customer?.full_name ?? '',
  customerPhone: customer?.phone ?? '',
  customerEmail: customer?.email ?? '',
  customerCI: customer?.ci_full ?? '',
})

export const newSale = (table_label: string): Sale => ({
  saleKey: randomId(),
  cart: [],
  table_label,
  account: UNREAD_ACCOUNT,
  ...soldTo(null),
  payments: NO_PAYMENTS,
  transferReference: '',
  tronHash: '',
  giveChangeInFires: false,
  delivery: null,
})

export const isBegun = (sale: Sale): boolean =>
  sale.cart.length > 0 || Boolean(sale.customerName || sale.customerPhone || sale.selectedCustomer)

export const totalOf = ({ cart, delivery }: Sale): number => subtotalOf(cart) + (delivery?.fee ?? 0)

/**
 * Holds the sale on the screen. It lives outside React, so that a tap redraws only the order and
 * never the catalogue, and so that a late answer finds the sale as it is by then.
 */
export function createCounter(table_label: string) {
  let sale = newSale(table_label)
  const listeners = new Set<() => void>()
  return {
    sale: () => sale,
    change(changes: Partial<Sale> | ((now: Sale) => Partial<Sale>)) {
      sale = { ...sale, ...(typeof changes === 'function' ? changes(sale) : changes) }
      for (const listener of listeners) listener()
    },
    watch: (listener: () => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}

export type Counter = ReturnType<typeof createCounter>

export const useSale = ({ watch, sale }: Counter): Sale => useSyncExternalStore(watch, sale)
