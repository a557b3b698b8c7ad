import type { DisplayCurrency } from '@/core/money/PriceDisplay'
import type { PaymentMethodId, PaymentMethodSetting, StoreSettings } from '@/store/records'

export interface PaymentMethod {
  id: PaymentMethodId
  label: string
  /** The currency that its amounts are entered in; a store that doesn't show it doesn't take it. */
  currency: DisplayCurrency
}

/** Every way to pay a store, in the order of display. */
export const PAYMENT_METHODS: readonly PaymentMethod[] = [
  { id: 'bs_cash', label: 'Bs en efectivo', currency: 'ves' },
  { id: 'bs_pos', label: 'Punto de venta', currency: 'ves' },
  { id: 'bs_transfer', label: 'Pago móvil / Transferencia en Bs', currency: 'ves' },
  { id: 'cash_usdt', label: 'Efectivo (USD)', currency: 'usdt' },
  { id: 'usdt_tron', label: 'USD Tron', currency: 'usdt' },
  { id: 'fires', label: 'Pago con Fuegos', currency: 'fires' },
]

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

export type PaymentMethodsConfig = Record<
  PaymentMethodId,
  PaymentMethodSetting & { label: string; instructions: string }
>

/** The methods for editing. Every stored field comes along, so saving changes only what was touched. */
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
