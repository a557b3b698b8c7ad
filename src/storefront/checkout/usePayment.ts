import { useTransition } from 'react'
import { useBalance } from '@/core/money/balance'
import type { PriceChange } from '@/core/money/PriceChanges'
import { useAuth } from '@/core/session/session'
import { type OfferedMethod, paymentMethodOptions } from '@/store/money/paymentMethods'
import type { PaymentFigures } from '@/store/money/tender'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import type { StoreSettings } from '@/store/records'
import type { Basket } from './basket'
import {
  amountsAt,
  firesCap,
  offeredLines,
  type PaymentData,
  paymentFigures,
  pricedIn,
  priceChanges,
  type PaymentLine,
} from './payment'
import type { BegunPayment } from './useBegunPayment'

/** The payment of an order while it is being entered. */
export interface Payment {
  data: PaymentData
  methods: OfferedMethod[]
  lines: PaymentLine[]
  figures: PaymentFigures
  rates: CurrencySnapshot
  displayCurrencies: readonly string[]
  /** The most Fires that the order takes, which may be none. */
  cap: number
  /** Whether the order has a delivery fee, which can't be paid in Fires. */
  hasDeliveryFee: boolean
  priceChanges: PriceChange[]
  /** By how many the entered Fires exceed the buyer's. */
  missingFires: number
  change: (change: Partial<PaymentData>) => void
  isReadingProof: boolean
  /** Holds the order back while a photo is being reduced: a cheap phone takes seconds for it. */
  whileReadingProof: (work: () => Promise<void>) => void
}

export function usePayment(order: {
  settings: StoreSettings | undefined
  displayCurrencies: readonly string[]
  rates: CurrencySnapshot
  basket: Basket
  begun: BegunPayment
}): Payment {
  const { settings, displayCurrencies, rates, basket, begun } = order
  const { user } = useAuth()
  const balance = useBalance()
  const data = { ...begun.data, amounts: amountsAt(basket, begun.data) }
  const [isReadingProof, whileReadingProof] = useTransition()
  const methods = paymentMethodOptions(settings, displayCurrencies)
  const lines = offeredLines(data.lines, methods)
  const cap = firesCap(basket.items, rates)
  const figures = paymentFigures(
    { lines, amounts: data.amounts },
    { total: basket.total, rates, cap },
  )
  return {
    data,
    methods,
    lines,
    figures,
    rates,
    displayCurrencies,
    cap,
    hasDeliveryFee: basket.fee > 0,
    priceChanges: priceChanges(pricedIn(basket), begun.prices),
    missingFires: user ? Math.max(0, figures.amounts.fires - balance.fires) : 0,
    change: begun.changeData,
    isReadingProof,
    whileReadingProof,
  }
}
