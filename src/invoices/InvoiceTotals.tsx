import { useToday } from '@/core/dates/countdown'
import { formatAmount, formatBs, formatDate, formatUsd } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import { bsRateBeside, debtOf } from '@/store/orders/debts'
import type { Invoice } from '@/store/orders/orderRecords'
import { hasEnded } from '@/store/orders/orderStatus'
import { owedOnReceipt } from '@/store/orders/paymentsDue'
import { cx } from '@/ui/cx'

/** The sums of an order in dollars and, if a rate is known, in bolívares. */
export function InvoiceTotals({
  invoice,
  bsPerUsd: today,
}: {
  invoice: Invoice
  /** Today's rate, for debts and for older invoices without a rate of their own. */
  bsPerUsd: number | null
}) {
  const bsPerUsd = bsRateBeside(invoice, today)
  const [subtotal, tax, delivery, discount, total] = [
    toNumber(invoice.subtotal_usdt),
    toNumber(invoice.tax_usdt),
    toNumber(invoice.delivery_fee_usdt),
    toNumber(invoice.discount_usdt),
    toNumber(invoice.total_usdt),
  ]
  // In a sale by QR the delivery is paid to the driver, so the total doesn't include it.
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
  const hasBoth = bsPerUsd !== null
  return (
    <>
      <dl
        className={cx(
          'grid break-inside-avoid gap-y-2 border-t border-line pt-4 @lg:gap-x-10 @lg:gap-y-1.5',
          hasBoth && 'grid-cols-2',
        )}
      >
        {figures.map(({ label, usd, sign = '', isTotal }) =>
          [
            { currency: 'USD', value: formatAmount(usd) },
            ...(hasBoth ? [{ currency: 'Bs', value: formatBs(usd * bsPerUsd) }] : []),
          ].map(({ currency, value }) => (
            <div
              key={label + currency}
              className={cx(
                'flex justify-between gap-x-3',
                isTotal ? 'mt-1.5 border-t border-line pt-3 text-section' : 'text-soft',
                hasBoth && '@max-lg:flex-col',
                currency === 'Bs' && '@max-lg:text-right',
              )}
            >
              <dt className={cx(hasBoth && '@max-lg:text-note')}>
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
      <OwedOnPaper {...{ invoice, today }} />
    </>
  )
}

/** What is still owed, for paper only. It names the day, as the rate changes after it. */
function OwedOnPaper({ invoice, today }: { invoice: Invoice; today: number | null }) {
  const day = useToday()
  const debt = debtOf(invoice)
  const onReceipt = !hasEnded(invoice.status) && owedOnReceipt(invoice)
  if (invoice.corrected_by || !(onReceipt || debt)) return null
  return (
    <p className="hidden font-semibold print:block">
      {onReceipt
        ? `Por pagar al recibirlo: ${onReceipt}`
        : `Por pagar al ${formatDate(day)}: ${formatUsd(debt)}${today === null ? '' : ` (${formatBs(debt * today)} ese día)`}`}
    </p>
  )
}
