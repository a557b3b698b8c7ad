import { formatAmount, formatBs } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import type { Invoice } from '@/store/orders/orderRecords'
import { cx } from '@/ui/cx'

/** What the order came to, each figure in dollars and, where a rate is known, in bolívares. */
export function InvoiceTotals({
  invoice,
  bsPerUsd,
}: {
  invoice: Invoice
  bsPerUsd: number | null
}) {
  const [subtotal, tax, delivery, discount, total] = [
    toNumber(invoice.subtotal_usdt),
    toNumber(invoice.tax_usdt),
    toNumber(invoice.delivery_fee_usdt),
    toNumber(invoice.discount_usdt),
    toNumber(invoice.total_usdt),
  ]
  // Whoever paid a sale by QR pays the delivery to its driver: it is no part of the total.
  const isBilledApart = toCents(total) === toCents(subtotal + tax - discount)
  const deliveryOf = (label: string) => (delivery > 0 ? [{ label, usd: delivery }] : [])
  const figures: { label: string; usd: number; sign?: string; isTotal?: boolean }[] = [
    { label: 'Subtotal', usd: subtotal },
    { label: 'IVA', usd: tax },
    ...(isBilledApart ? [] : deliveryOf('Delivery')),
    ...(discount > 0 ? [{ label: 'Descuento', usd: discount, sign: '-' }] : []),
    { label: 'Total', usd: total, isTotal: true },
    ...(isBilledApart ? deliveryOf('Delivery al transportista') : []),
  ]
  return (
    <dl
      className={cx(
        'grid break-inside-avoid gap-x-10 gap-y-1.5 border-t border-line pt-4',
        bsPerUsd !== null && '@lg:grid-cols-2',
      )}
    >
      {figures.map(({ label, usd, sign = '', isTotal }) =>
        [
          { currency: 'USD', value: formatAmount(usd) },
          ...(bsPerUsd === null ? [] : [{ currency: 'Bs', value: formatBs(usd * bsPerUsd) }]),
        ].map(({ currency, value }) => (
          <div
            key={label + currency}
            className={cx(
              'flex justify-between gap-3',
              isTotal ? 'text-section' : 'text-soft',
              isTotal &&
                (currency === 'USD'
                  ? 'mt-1.5 border-t border-line pt-3'
                  : '@lg:mt-1.5 @lg:border-t @lg:border-line @lg:pt-3'),
            )}
          >
            <dt>
              {label} ({currency})
            </dt>
            <dd className="text-ink">
              {sign}
              {value}
            </dd>
          </div>
        )),
      )}
    </dl>
  )
}
