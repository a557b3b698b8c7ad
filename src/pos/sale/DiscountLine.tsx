import { formatUsd } from '@/core/format'
import { discountPercentOf } from '@/store/money/discount'
import { discountOf, type Sale } from './sale'

/** What the chosen customer's discount takes off the goods. A delivery keeps its price. */
export function DiscountLine({ of: sale }: { of: Sale }) {
  const discount = discountOf(sale, sale.cart)
  if (discount === 0) return null
  const percent = discountPercentOf(sale.selectedCustomer).toLocaleString('es-VE')
  return (
    <p className="flex justify-between gap-3 py-2 font-semibold text-good">
      Descuento del cliente ({percent}%) <span>{formatUsd(-discount)}</span>
    </p>
  )
}
