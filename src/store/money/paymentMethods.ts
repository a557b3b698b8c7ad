import type { DisplayCurrency } from '@/core/money/PriceDisplay'
import type { PosPaymentFields } from '@/store/orders/orderRecords'
import type { PaymentMethodId, PaymentMethodSetting, StoreSettings } from '@/store/records'
import { ALL_CURRENCIES } from './currencies'

export interface PaymentMethod {
  id: PaymentMethodId
  label: string
  /** The currency of its amounts. A store that doesn't show this currency doesn't offer the method. */
  currency: DisplayCurrency
  /**
   * When the store has the money: as the order is placed, once it is accepted (the transfer is looked up
   * first), or as the goods are handed over.
   */
  comesWith: 'order' | 'acceptance' | 'goods'
  /** The field of an order's `meta` that holds the proof of payment. */
  proof?: 'proof_cash_bill_image_base64' | 'transfer_reference' | 'usdt_tron_hash'
  /** For reports: the text before an amount, and the name of a sum. */
  report: { lead: string; label: string }
}

/**
 * Every way to pay a store, in the order of display. Each also has a label in the till's payment dialog and a
 * hint in the store's settings: the compiler asks for both.
 */
const ROWS: Record<PaymentMethodId, Omit<PaymentMethod, 'id'>> = {
  bs_cash: {
    label: 'Bs en efectivo',
    currency: 'ves',
    comesWith: 'goods',
    proof: 'proof_cash_bill_image_base64',
    report: { lead: 'Efectivo Bs ', label: 'Efectivo (Bs)' },
  },
  bs_pos: {
    label: 'Punto de venta',
    currency: 'ves',
    comesWith: 'goods',
    report: { lead: 'POS Bs ', label: 'Punto de Venta (Bs)' },
  },
  bs_transfer: {
    label: 'Pago móvil / Transferencia en Bs',
    currency: 'ves',
    comesWith: 'acceptance',
    proof: 'transfer_reference',
    report: { lead: 'Transf. Bs ', label: 'Pago Móvil / Transferencia (Bs)' },
  },
  cash_usdt: {
    label: 'Efectivo (USD)',
    currency: 'usdt',
    comesWith: 'goods',
    report: { lead: 'Efectivo USD $', label: 'Efectivo (USD)' },
  },
  usdt_tron: {
    label: 'USD Tron',
    currency: 'usdt',
    comesWith: 'acceptance',
    proof: 'usdt_tron_hash',
    report: { lead: 'Tron $', label: 'Tron (USDT)' },
  },
  fires: {
    label: 'Pago con Fuegos',
    currency: 'fires',
    comesWith: 'order',
    report: { lead: 'Fuegos ', label: 'Fuegos' },
  },
}

export const PAYMENT_METHODS: readonly PaymentMethod[] = Object.entries(ROWS).map(([id, row]) => ({
  id: id as PaymentMethodId,
  ...row,
}))

/** Undefined for a name that the application doesn't know. */
export const paymentMethodOf = (id: string | null | undefined): PaymentMethod | undefined =>
  PAYMENT_METHODS.find((method) => method.id === id)

/**
 * The field in which staff's requests send a method's amount. `bs` means only the transfer in a sale at the
 * till, but all bolívares together when an invoice is edited.
 */
export const sentAs = (id: PaymentMethodId): keyof PosPaymentFields =>
  id === 'bs_transfer' ? 'bs' : id

/** The order on every printed paper: dollars, bolívares, Fires. */
export const methodsOnPaper = (): PaymentMethod[] =>
  ALL_CURRENCIES.flatMap((currency) =>
    PAYMENT_METHODS.filter((method) => method.currency === currency),
  )

export interface OfferedMethod extends PaymentMethod {
  /** What the buyer must know to pay, such as bank details; may be empty. */
  instructions: string
}

/** The ways to pay that a store offers, in its own words. */
export const paymentMethodOptions = (
  settings: StoreSettings | undefined,
  displayCurrencies: readonly string[],
): OfferedMethod[] =>
  PAYMENT_METHODS.flatMap((method) => {
    const own = settings?.payment_methods?.[method.id]
    if (own?.enabled === false || !displayCurrencies.includes(method.currency)) return []
    return {
      ...method,
      label: own?.label?.trim() || method.label,
      instructions: own?.instructions?.trim() ?? '',
    }
  })

type PaymentMethodsConfig = Record<
  PaymentMethodId,
  PaymentMethodSetting & { label: string; instructions: string }
>

/** The methods for editing. Each keeps all its stored fields, so that a save changes only the edited ones. */
export const paymentMethodsConfigOf = (settings: StoreSettings | undefined) =>
  Object.fromEntries(
    PAYMENT_METHODS.map(({ id, label }) => {
      const stored = settings?.payment_methods?.[id]
      const own = typeof stored === 'object' ? stored : undefined
      return [
        id,
        {
          ...own,
          label: (typeof own?.label === 'string' && own.label.trim()) || label,
          instructions: typeof own?.instructions === 'string' ? own.instructions : '',
        },
      ]
    }),
  ) as PaymentMethodsConfig
