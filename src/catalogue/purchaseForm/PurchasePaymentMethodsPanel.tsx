/*
 * Offers the payment methods as checkboxes, with an amount for a ticked one and also a rate if it
 * is paid in bolívares. The drafts aren't stored as shown: draftsOf works them out from the
 * draft's split and the invoice's total. Ticking and typing therefore pass the split and the total
 * to a helper, and its result replaces the split.
 */
import { useId } from 'react'
import { Section } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { groupAmount } from '@/ui/fields/cleanAmount'
import { MoneyField } from '@/ui/fields/MoneyField'
import { Checkbox } from '@/ui/fields/Toggles'
import { isInBolivars, paymentMethodOptions } from '../purchases/supplierPaymentMethods'
import {
  draftsOf,
  type PurchasePaymentDraft,
  togglePaymentMethod,
  updatePaymentDraft,
} from './payments'
import type { PurchaseForm } from './usePurchaseInvoiceForm'

export function PurchasePaymentMethodsPanel({ form }: { form: PurchaseForm }) {
  const ids = useId()
  const { split } = form.draft
  const { total } = form.totals
  const drafts = draftsOf(split, total)
  // An unknown rate becomes an empty text, as the field takes strings. A draft's own rate goes
  // before this one; only a missing one falls back, so a rate that was emptied stays empty and
  // shows this one as its placeholder.
  const rate = String(form.rate ?? '')
  return (
    <Section title="Métodos de pago">
      <div className="grid gap-2">
        {paymentMethodOptions.map(({ id, label }) => {
          // A method is ticked exactly when it has a draft, so no separate flag can disagree with
          // it.
          const draft = drafts.find(({ method }) => method === id)
          const amountLabel = isInBolivars(id) ? 'Monto Bs' : 'Monto USDT'
          // Changes only the given fields of this method's draft: typing an amount sends no rate,
          // so the rate can go on following the invoice's.
          const update = (patch: Partial<PurchasePaymentDraft>) =>
            form.change({ split: updatePaymentDraft(split, total, id, patch) })
          return (
            <div
              key={id}
              role="group"
              aria-labelledby={ids + id}
              className={cx(
                'grid grid-cols-2 items-center gap-x-2 rounded-field border px-3 sm:grid-cols-3',
                draft ? 'border-accent pb-3 sm:pt-2' : 'border-line',
              )}
            >
              <Checkbox
                id={ids + id}
                label={label}
                className={draft ? 'max-sm:col-span-full' : 'col-span-full'}
                checked={draft !== undefined}
                onChange={() => form.change({ split: togglePaymentMethod(split, total, id) })}
              />
              {draft && (
                <MoneyField
                  isCompact
                  label={amountLabel}
                  placeholder={amountLabel}
                  value={draft.amount}
                  onChange={(amount) => update({ amount })}
                />
              )}
              {draft && isInBolivars(id) && (
                <MoneyField
                  isCompact
                  label="Tasa Bs/$"
                  placeholder={groupAmount(rate)}
                  decimals={4}
                  value={draft.rate ?? rate}
                  onChange={(typed) => update({ rate: typed })}
                />
              )}
            </div>
          )
        })}
      </div>
      <p className="text-note text-faint">
        ¿A crédito? Escribe solo lo que pagas hoy, o borra el monto.
      </p>
    </Section>
  )
}
