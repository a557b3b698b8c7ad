import { wholeFires } from '@/core/money/fiat'
import { positive, toNumber } from '@/core/numbers'
import { CURRENCIES } from '@/store/money/currencies'
import { PAYMENT_METHODS, type PaymentMethod, paymentMethodOf } from '@/store/money/paymentMethods'
import { type KnownRates, withStandIns } from '@/store/money/rates'
import { amountFor, figuresOfTender, tenderOf, worthOfTender } from '@/store/money/tender'
import { stillOwed } from '@/store/orders/corrections'
import { modifierPriceUsd } from '@/store/products/prices'
import type { PaymentMethodId, ProductModifier } from '@/store/records'
import { type Cart, subtotalOf } from '../sale/cart'
import { goodsTotalOf, type Sale, totalOf } from '../sale/sale'

/** A typed amount; what is unreadable or negative counts as 0. */
export const parsePosAmount = (typed: string | number | null | undefined): number =>
  Math.max(0, toNumber(String(typed ?? '').replace(',', '.')))

/** Whether there is a rate to count a method's amount by. */
export const hasRate = ({ currency }: PaymentMethod, rates: KnownRates): boolean =>
  CURRENCIES[currency].perDollar(rates) !== null

export interface PaymentTerms {
  rates: KnownRates
  /** "Permitir pagos con Fuegos" is ticked. */
  allowsFires: boolean
}

const soldForFires = (cart: Cart) => cart.filter(({ accepts_fires }) => accepts_fires)

/** How far the typed amounts cover a sale. */
export function paymentOf(sale: Sale, { rates, allowsFires }: PaymentTerms) {
  const cap = wholeFires(goodsTotalOf(sale, soldForFires(sale.cart)) * (rates.fires ?? 0))
  const takesFires = allowsFires && cap > 0
  const tender = tenderOf((method) => {
    const typed = hasRate(method, rates) ? parsePosAmount(sale.payments[method.id]) : 0
    return method.id === 'fires' ? Math.min(takesFires ? cap : 0, typed) : typed
  })
  const known = withStandIns(rates)
  const figures = figuresOfTender(tender, totalOf(sale), known)
  // Unrounded: in bolívares it must be what was paid less the total, as the cash box counts it.
  const change = figures.change > 0 ? worthOfTender(tender, known) - figures.total : 0
  /** Whether the change can go back in Fires: only a known customer can get them. */
  const mayReturnFires = rates.fires !== null && change > 0 && Boolean(sale.selectedCustomer?.id)
  return { ...figures, change, mayReturnFires, cap, takesFires }
}

/**
 * What stays owed when a sale is confirmed without any amount. Only the correction of an
 * invoice that is paid later allows it.
 */
export function leftForLater(sale: Sale): number {
  const { correction, delivery, payments } = sale
  const isTyped = PAYMENT_METHODS.some(({ id }) => parsePosAmount(payments[id]) > 0)
  if (isTyped || delivery || !correction?.of || !correction.terms) return 0
  return stillOwed(correction.terms, totalOf(sale))
}

/** What a method's field must hold to pay all that the others leave. */
export function fillRemainingAmount(id: PaymentMethodId, sale: Sale, terms: PaymentTerms): string {
  const rates = withStandIns(terms.rates)
  const others = { ...sale, payments: { ...sale.payments, [id]: '' } }
  const { total, remaining, amounts, cap } = paymentOf(others, terms)
  // Unrounded, so that two amounts in bolívares add up to the total that the customer was told.
  const dollars = remaining > 0 ? total - worthOfTender(amounts, rates) : 0
  return amountFor(paymentMethodOf(id)!, dollars, { rates, cap })
}

/** What an option adds to a price in Fires, also one that is priced in dollars only. */
const optionFires = (option: ProductModifier, rate: number) =>
  toNumber(option.price_adjustment_fires) || modifierPriceUsd(option) * rate

/**
 * The price of a sale in Fires. A line without one is converted from its dollars, which include its options.
 */
export function qrFiresTotal(sale: Sale, { fires: rate }: KnownRates): number {
  const lines = soldForFires(sale.cart)
  const full = subtotalOf(lines)
  if (rate === null) return 0
  const fires = lines.map(({ price_fires, price_usdt, modifiers, quantity }) => {
    const own = positive(price_fires)
    const options = modifiers.reduce((sum, one) => sum + optionFires(one, rate), 0)
    return Math.max(0, (own ? own + options : price_usdt * rate) * quantity)
  })
  const afterDiscount = full > 0 ? goodsTotalOf(sale, lines) / full : 1
  return wholeFires(fires.reduce((sum, amount) => sum + amount, 0) * afterDiscount)
}

/** Why a sale can't be paid by QR; null when it can. */
export function qrRefusal(sale: Sale, rates: KnownRates): string | null {
  const { cart, payments } = sale
  if (cart.length === 0) return 'No hay productos en el carrito'
  if (subtotalOf(soldForFires(cart)) + 0.01 < subtotalOf(cart)) {
    return 'Este pedido no puede pagarse 100% con Fires (verifica que todos los productos acepten Fires).'
  }
  const isPaid = (method: PaymentMethod) =>
    hasRate(method, rates) && parsePosAmount(payments[method.id]) > 0
  if (PAYMENT_METHODS.some(isPaid)) {
    return 'Para pago QR con Fires, deja todos los campos de pago en cero.'
  }
  return qrFiresTotal(sale, rates) > 0
    ? null
    : 'No se pudo calcular el monto en Fires para el pago QR.'
}
