import { formatUsd } from '@/core/format'
import { discountOn, discountPercentOf } from '@/store/money/discount'
import { subtotalOf } from './cart'
import type { Sale } from './sale'

/** What the chosen customer pays less for the goods; a delivery has its own price. */
export function DiscountLine({ of: { cart, selectedCustomer } }: { of: Sale }) {
  const discount = discountOn(subtotalOf(cart), selectedCustomer)
  if (discount === 0) return null
  const percent = discountPercentOf(selectedCustomer).toLocaleString('es-VE')
  return (
    <p className="flex justify-between gap-3 py-2 font-semibold text-good">
      Descuento del cliente ({percent}%) <span>{formatUsd(-discount)}</span>
    </p>
  )
}
