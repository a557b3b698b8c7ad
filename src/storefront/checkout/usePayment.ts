import { useState } from 'react'
import type { StoreSettings } from '@/store/records'
import type { CurrencySnapshot } from '@/store/orderRecords'
import { type OfferedMethod, paymentMethodOptions } from '@/store/paymentMethods'
import type { CartLine } from '@/store/cartRecords'
import {
  EMPTY_PAYMENT,
  firesCap,
  offeredLines,
  type PaymentData,
  type PaymentFigures,
  paymentFigures,
  type PaymentLine,
} from './payment'

/** The payment of an order as it is being put together. */
export interface Payment {
  data: PaymentData
  methods: OfferedMethod[]
  lines: PaymentLine[]
  figures: PaymentFigures
  rates: CurrencySnapshot
  displayCurrencies: readonly string[]
  /** The most Fires that the order takes; 0 when it takes none. */
  cap: number
  change: (change: Partial<PaymentData>) => void
  reset: () => void
}

export function usePayment(order: {
  settings: StoreSettings | undefined
  displayCurrencies: readonly string[]
  rates: CurrencySnapshot
  items: CartLine[]
  /** Delivery included, in dollars. */
  total: number
}): Payment {
  const { settings, displayCurrencies, rates, items, total } = order
  const [data, setData] = useState(EMPTY_PAYMENT)
  const methods = paymentMethodOptions(settings, displayCurrencies)
  const lines = offeredLines(data.lines, methods)
  const cap = firesCap(items, rates)
  return {
    data,
    methods,
    lines,
    figures: paymentFigures({ lines, amounts: data.amounts }, { total, rates, cap }),
    rates,
    displayCurrencies,
    cap,
    change: (change) => setData((current) => ({ ...current, ...change })),
    reset: () => setData(EMPTY_PAYMENT),
  }
}
