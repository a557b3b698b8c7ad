import { formatAmount, formatBs } from '@/core/format'
import { toNumber } from '@/core/numbers'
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
  const delivery = toNumber(invoice.delivery_fee_usdt)
  const discount = toNumber(invoice.discount_usdt)
  const figures = [
    { label: 'Subtotal', usd: toNumber(invoice.subtotal_usdt) },
    { label: 'IVA', usd: toNumber(invoice.tax_usdt) },
    ...(delivery > 0 ? [{ label: 'Delivery', usd: delivery }] : []),
    ...(discount > 0 ? [{ label: 'Descuento', usd: discount, sign: '-' }] : []),
    { label: 'Total', usd: toNumber(invoice.total_usdt), isTotal: true },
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
