import type { DisplayCurrency } from '@/core/money/PriceDisplay'
import type { PaymentMethodId, PaymentMethodSetting, StoreSettings } from '@/store/records'

export interface PaymentMethod {
  id: PaymentMethodId
  label: string
  /** The currency that its amounts are entered in; a store that doesn't show it doesn't take it. */
  currency: DisplayCurrency
  /** What its money comes with: a transfer is looked up before the store accepts the order. */
  comesWith: 'order' | 'acceptance' | 'goods'
}

/** Every way to pay a store, in the order of display. The till's payment dialog has labels of its own. */
export const PAYMENT_METHODS: readonly PaymentMethod[] = [
  { id: 'bs_cash', label: 'Bs en efectivo', currency: 'ves', comesWith: 'goods' },
  { id: 'bs_pos', label: 'Punto de venta', currency: 'ves', comesWith: 'goods' },
  {
    id: 'bs_transfer',
    label: 'Pago móvil / Transferencia en Bs',
    currency: 'ves',
    comesWith: 'acceptance',
  },
  { id: 'cash_usdt', label: 'Efectivo (USD)', currency: 'usdt', comesWith: 'goods' },
  { id: 'usdt_tron', label: 'USD Tron', currency: 'usdt', comesWith: 'acceptance' },
  { id: 'fires', label: 'Pago con Fuegos', currency: 'fires', comesWith: 'order' },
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

type PaymentMethodsConfig = Record<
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
