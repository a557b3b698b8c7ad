/*
 * Draws a row for each way to pay: its amount, a button that fills in what remains and, for some,
 * a field for the proof. What is typed is kept in the counter's sale, not here: the rows write it
 * there, and `useSale` brings the changed sale back to be drawn. From that sale and the checkout's
 * terms, `paymentOf` works out how many Fires can be taken and whether the payment is complete.
 */
import { Fragment, type ReactNode, useDeferredValue } from 'react'
import { formatAmount, formatCount, formatUsd } from '@/core/format'
import { CURRENCIES, dollarsOf } from '@/store/money/currencies'
import { PAYMENT_METHODS, type PaymentMethod } from '@/store/money/paymentMethods'
import { withStandIns } from '@/store/money/rates'
import type { PaymentMethodId } from '@/store/records'
import { MoneyField } from '@/ui/fields/MoneyField'
import { selectText } from '@/ui/fields/selectText'
import { TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { type Counter, useSale } from '../sale/sale'
import { fillRemainingAmount, hasRate, parsePosAmount, paymentOf, qrFiresTotal } from './payment'
import type { Checkout } from './useCheckout'

/**
 * Keyed by every `PaymentMethodId`, so a new way to pay doesn't compile until it has a label.
 */
const LABELS: Record<PaymentMethodId, string> = {
  bs_cash: 'Efectivo Bs',
  bs_pos: 'Punto de venta',
  bs_transfer: 'Pago móvil / Transferencia',
  cash_usdt: 'USD (efectivo)',
  usdt_tron: 'USDT (Tron)',
  fires: 'Fuegos 🔥',
}

/** The fields for a payment's proof. Cash has none. */
const PROOFS = {
  transfer_reference: {
    field: 'transferReference',
    label: 'Referencia Bancaria (opcional)',
    placeholder: 'Nro. referencia...',
  },
  usdt_tron_hash: { field: 'tronHash', label: 'Hash TRON (opcional)', placeholder: 'TXID...' },
  proof_cash_bill_image_base64: undefined,
} as const
/**
 * Gives nothing for the bill image too, as its entry is undefined: such a method gets no proof
 * field and adds no height to the placeholder.
 */
const proofOf = ({ proof }: PaymentMethod) => proof && PROOFS[proof]

// With large letters an amount stands below its name: beside it, its last digits are cut off.
const ROW =
  'grid grid-cols-[1fr_minmax(0,min(45%,11rem))] items-center gap-x-3 @max-[27ch]:grid-cols-1'

/** One amount for each way to pay. */
export function PaymentFields({ counter, checkout }: { counter: Counter; checkout: Checkout }) {
  const sale = useSale(counter)
  const { terms } = checkout
  // For reckoning and display only, so that the sums work while a rate is missing. Whether a row
  // is open is judged by the real `terms.rates`.
  const rates = withStandIns(terms.rates)
  const { cap, takesFires, isComplete } = paymentOf(sale, terms)
  const hasKeyboard = useMediaQuery('(pointer: fine)', { noSsr: true })
  // The fields are drawn a moment after the sheet, so that it opens at once on a phone. With a
  // keyboard they come right away, because the first of them takes the focus.
  const isDue = useDeferredValue(true, hasKeyboard)
  // Shown under the rows only while Fires are taken and the payment isn't complete yet.
  const qrFires = qrFiresTotal(sale, terms.rates)

  // A method without its rate is disabled and couldn't take the focus, so the first one that has
  // its rate gets it.
  const first = PAYMENT_METHODS.find((method) => hasRate(method, terms.rates))
  const rateTexts: Partial<Record<PaymentMethodId, string>> = {
    bs_transfer: formatAmount(rates.bs),
    fires: rates.fires.toLocaleString('es-VE'),
  }

  const amount = (method: PaymentMethod) => {
    const { id, currency } = method
    const [label, rate] = [LABELS[id], rateTexts[id]]
    const isFires = id === 'fires'
    const typed = parsePosAmount(sale.payments[id])
    const isClosed = !hasRate(method, terms.rates)
    // Fires can be closed although their rate is known, when `paymentOf` doesn't take them for
    // this sale.
    const disabled = isClosed || (isFires && !takesFires)
    // Stores the text as typed, except for Fires above the cap: with a cap of 50, "80" is stored
    // as "50" and "30" stays "30".
    const set = (text: string, isInserted = false) =>
      counter.change(({ payments, inserted }) => {
        // `inserted` lists the methods whose amount came from the button, the latest at the end.
        // Taking the method out first avoids duplicates: from fires, bs_pos, a press on fires
        // gives bs_pos, fires, while typing in fires leaves only bs_pos.
        const others = inserted.filter((one) => one !== id)
        return {
          payments: {
            ...payments,
            [id]: isFires && parsePosAmount(text) > cap ? String(cap) : text,
          },
          inserted: isInserted ? [...others, id] : others,
        }
      })
    // The cap was applied when the amount was entered and may have fallen since: 50 stored under a
    // cap of 40 is converted as 40.
    const dollars = dollarsOf(isFires ? Math.min(cap, typed) : typed, currency, rates)
    return (
      <div className={ROW}>
        <p aria-hidden className="self-end leading-snug font-semibold">
          {label}{' '}
          {rate && !isClosed && (
            <span className="text-note font-normal whitespace-nowrap text-soft">
              (Tasa: {rate})
            </span>
          )}
        </p>
        <MoneyField
          isCompact
          isLabelHidden
          {...{ label, disabled }}
          sign={CURRENCIES[currency].sign}
          value={sale.payments[id]}
          onChange={(text) => set(text)}
          // The whole text is selected, so that a new amount replaces the old one.
          onFocus={selectText}
          aside={currency !== 'usdt' && typed > 0 && !disabled && `= ${formatUsd(dollars)}`}
          data-first-focus={(hasKeyboard && method === first) || undefined}
          className="row-span-2 @max-[27ch]:order-last"
        />
        <button
          type="button"
          disabled={disabled}
          onClick={() => set(fillRemainingAmount(id, sale, terms), true)}
          // The area that can be pressed includes the label above.
          className="relative self-start text-left text-note font-semibold text-accent after:absolute after:inset-x-0 after:-top-6 after:-bottom-1.5 disabled:opacity-50 @max-[27ch]:after:bottom-0"
        >
          Insertar monto total<span className="sr-only"> en {label}</span>
        </button>
      </div>
    )
  }

  if (!isDue) {
    // Keeps the room that the fields will need, so that the total doesn't jump.
    const proofs = PAYMENT_METHODS.filter(proofOf).length + (cap > 0 ? 1 : 0)
    // The checkbox for Fires takes a line like a proof does, so it is counted with them. Six
    // methods, two proofs and no checkbox give 21.75 + 6.5 - 0.5 = 27.75rem.
    return <div style={{ height: `${PAYMENT_METHODS.length * 3.625 + proofs * 3.25 - 0.5}rem` }} />
  }
  return (
    <div className="@container grid gap-2">
      {PAYMENT_METHODS.map((method) => {
        const proof = proofOf(method)
        return (
          <Fragment key={method.id}>
            {method.id === 'fires' && cap > 0 && (
              <Checkbox
                label="Permitir pagos con Fuegos"
                checked={terms.allowsFires}
                onChange={checkout.allowFires}
              />
            )}
            {amount(method)}
            {proof && (
              <Proof
                label={proof.label}
                placeholder={proof.placeholder}
                value={sale[proof.field]}
                onChange={(text) => counter.change({ [proof.field]: text })}
              />
            )}
          </Fragment>
        )
      })}
      {takesFires && qrFires > 0 && !isComplete && (
        <p className="flex justify-between text-note text-soft">
          Pago QR estimado <b className="text-fire">{formatCount(qrFires)} Fires</b>
        </p>
      )}
    </div>
  )
}

/**
 * The visible label is hidden from screen readers, because the field itself receives the same
 * `label`.
 */
const Proof = (field: {
  label: string
  placeholder: string
  value: string
  onChange: (value: string) => void
}): ReactNode => (
  <div className={ROW}>
    <p aria-hidden className="text-note text-soft">
      {field.label}
    </p>
    <TextField
      {...field}
      isLabelHidden
      autoComplete="off"
      className="[&_input]:min-h-11 [&_input]:px-3"
    />
  </div>
)
