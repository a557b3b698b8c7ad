import { wholeFires } from '@/core/money/fiat'
import type { PriceChange } from '@/core/money/PriceChanges'
import { toCents, toNumber } from '@/core/numbers'
import { ALL_CURRENCIES } from '@/store/money/currencies'
import {
  type OfferedMethod,
  type PaymentMethod,
  paymentMethodOf,
  paymentMethodOptions,
} from '@/store/money/paymentMethods'
import { figuresOfTender, type PaymentFigures, tenderOf } from '@/store/money/tender'
import type { CartLine } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { cartLineTotal } from '@/store/products/prices'
import type { PaymentMethodId, Store } from '@/store/records'
import { displayCurrenciesOf } from '@/store/storeTraits'
import type { Basket } from './basket'
import type { QuotedDelivery } from './useDeliveryQuote'

/** One of the ways in which an order is paid. Each is used once at most. */
export interface PaymentLine {
  id: number
  method: PaymentMethodId
}

/** What the buyer has entered to pay with. */
export interface PaymentData {
  lines: PaymentLine[]
  /** The amount typed for each method, in its currency. It is kept while the method isn't in use. */
  amounts: Partial<Record<PaymentMethodId, string>>
  /** The total for which "Insertar monto total" put in a method's amount. */
  inserted?: Partial<Record<PaymentMethodId, number>>
  transferReference: string
  usdtTronHash: string
  /** The photo of a banknote, as base64. */
  cashProof: { name: string; base64: string } | null
  givesChangeInFires: boolean
  /** The accounts that were shown each time the buyer left the page, mostly for their bank. */
  leftWith?: Partial<Record<PaymentMethodId, string[]>>
  /** The method whose account was copied last. Many buyers type the amount only after sending it. */
  copied?: PaymentMethodId
}

/**
 * The amounts at this total. An inserted one is dropped when the order costs less, so that
 * nobody transfers too much, unless a reference shows that it was sent. While the delivery
 * isn't priced yet, nothing is dropped.
 */
export function amountsAt(
  { total, quote }: { total: number; quote: Pick<QuotedDelivery, 'state'> },
  data: PaymentData,
): PaymentData['amounts'] {
  const { amounts, inserted, transferReference, usdtTronHash } = data
  const proofs: typeof amounts = { bs_transfer: transferReference, usdt_tron: usdtTronHash }
  const isPriced = quote.state === 'none' || quote.state === 'ready'
  const isOutgrown = (id: PaymentMethodId) =>
    isPriced && toCents(total) < toCents(inserted?.[id]) && !proofs[id]?.trim()
  return Object.fromEntries(
    Object.entries(amounts).filter(([id]) => !isOutgrown(id as PaymentMethodId)),
  )
}

type Priced = Pick<CartLine, 'signature' | 'name' | 'unitPrice'>

/**
 * The prices of an order's goods and of its delivery. The delivery's key holds the place:
 * another place has another price.
 */
export const pricedIn = ({
  items,
  place,
  quote: { fee },
}: Pick<Basket, 'items' | 'place' | 'quote'>): Priced[] =>
  fee === null
    ? items
    : [...items, { signature: `delivery:${place.words}`, name: 'Delivery', unitPrice: fee }]

/** What each line costs, in dollars, by its signature. */
export const pricesOf = (items: readonly Priced[]): Record<string, number> =>
  Object.fromEntries(items.map(({ signature, unitPrice }) => [signature, unitPrice]))

/** The lines whose price has changed since the payment opened. */
export const priceChanges = (
  items: readonly Priced[],
  prices: Record<string, number> = {},
): PriceChange[] =>
  items.flatMap(({ signature, name, unitPrice: to }) => {
    const from = prices[signature]
    return from === undefined || toCents(from) === toCents(to) ? [] : { name, from, to }
  })

/** The most Fires that an order takes: only some products are sold for them. */
export const firesCap = (items: readonly CartLine[], rates: CurrencySnapshot): number =>
  wholeFires(
    items
      .filter(({ product }) => product.accepts_fires)
      .reduce((sum, line) => sum + cartLineTotal(line), 0) * rates.fires,
  )

/** The lines with a method that the store offers. A line without one gets the first that is free. */
export function offeredLines(
  lines: readonly PaymentLine[],
  methods: readonly OfferedMethod[],
): PaymentLine[] {
  const isOffered = (line: PaymentLine) => methods.some(({ id }) => id === line.method)
  const taken = new Set(lines.filter(isOffered).map(({ method }) => method))
  return lines.flatMap((line) => {
    if (isOffered(line)) return line
    const free = methods.find(({ id }) => !taken.has(id))
    if (!free) return []
    taken.add(free.id)
    return { ...line, method: free.id }
  })
}

/** A transfer that the store no longer offers, although it was begun: its money may have been sent. */
export const lostTransfer = (
  { lines, amounts }: Pick<PaymentData, 'lines' | 'amounts'>,
  methods: readonly OfferedMethod[],
): PaymentMethod | undefined =>
  lines
    .filter(
      ({ method }) => toNumber(amounts[method]) > 0 && !methods.some(({ id }) => id === method),
    )
    .map(({ method }) => paymentMethodOf(method))
    .find((method) => method?.comesWith === 'acceptance')

/** Whether money may be on its way from a bank or a wallet. It can't be called back from there. */
export function isTransferring(
  { lines, amounts, copied }: Pick<PaymentData, 'lines' | 'amounts' | 'copied'>,
  store: Pick<Store, 'settings'> | undefined,
): boolean {
  const currencies = store ? displayCurrenciesOf(store.settings) : ALL_CURRENCIES
  const methods = paymentMethodOptions(store?.settings, currencies)
  return offeredLines(lines, methods).some(
    ({ method }) =>
      paymentMethodOf(method)?.comesWith === 'acceptance' &&
      (toNumber(amounts[method]) > 0 || copied === method),
  )
}

export function paymentFigures(
  { lines, amounts }: Pick<PaymentData, 'lines' | 'amounts'>,
  { total, rates, cap }: { total: number; rates: CurrencySnapshot; cap: number },
): PaymentFigures {
  const amountOf = (method: PaymentMethodId) =>
    lines.some((line) => line.method === method) ? Math.max(0, toNumber(amounts[method])) : 0
  const counted = tenderOf(({ id }) =>
    id === 'fires' ? Math.min(cap, amountOf(id)) : amountOf(id),
  )
  return figuresOfTender(counted, total, rates)
}
