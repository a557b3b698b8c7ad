/*
 * Shows the invoice's subtotal, tax and total in both currencies, then what is paid and what
 * remains. It only reads the form: the payments are derived from the split and the total just as
 * in the payment panel, so both show the same amounts.
 */
import { formatAmount, formatUsd } from '@/core/format'
import { toCents } from '@/core/numbers'
import { isSameSum } from '@/store/stock/purchaseSums'
import { Section } from '@/ui/Card'
import { Figures } from '@/ui/Figures'
import type { Money } from './costs'
import { draftsOf, paidWith, paymentsOf } from './payments'
import type { PurchaseForm } from './usePurchaseInvoiceForm'

const inBoth = ({ usd, ves }: Money) => `${formatUsd(usd)} / ${formatAmount(ves)} Bs`

export function PurchaseSummaryPanel({ form: { draft, totals, rate } }: { form: PurchaseForm }) {
  const { subtotal, tax, total } = totals
  const paid = paidWith(paymentsOf(draftsOf(draft.split, total), rate), rate)
  // Subtracts whole cents, because 10.30 - 10.20 in floating point isn't exactly 0.10, while 1030
  // - 1020 is 10. Paying too much gives a negative figure, also in the bad colour unless isSameSum
  // takes both sums as equal.
  const remaining = (
    <span className={isSameSum(total.usd, paid.usd) ? 'text-good' : 'text-bad'}>
      {formatUsd((toCents(total.usd) - toCents(paid.usd)) / 100)}
    </span>
  )
  return (
    <div className="grid gap-3">
      <Section title="Resumen">
        <Figures
          figures={[
            { label: 'Subtotal', value: inBoth(subtotal) },
            { label: 'Impuestos', value: inBoth(tax) },
            { label: 'Total', value: inBoth(total), isTotal: true },
          ]}
        />
      </Section>
      <Section title="Pagos">
        <Figures
          figures={[
            { label: 'Pagado USDT', value: formatUsd(paid.usd) },
            {
              label: 'Pagado VES',
              value: paid.ves === null ? '-' : `${formatAmount(paid.ves)} Bs`,
            },
            { label: 'Restante', value: remaining, isTotal: true },
          ]}
        />
      </Section>
    </div>
  )
}
