import { type ReactNode, useDeferredValue } from 'react'
import { formatAmount, formatCount, formatUsd } from '@/core/format'
import { withStandIns } from '@/store/money/rates'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { type Counter, useSale } from '../sale/sale'
import {
  CURRENCY_OF,
  fillRemainingAmount,
  isOpen,
  parsePosAmount,
  type PaymentField,
  paymentOf,
  qrFiresTotal,
} from './payment'
import type { Checkout } from './useCheckout'

const SIGNS = { ves: 'Bs', usdt: '$', fires: '🔥' }
const ROW = 'grid grid-cols-[1fr_minmax(0,min(45%,11rem))] items-center gap-x-3'

/** One amount for each way to pay. */
export function PaymentFields({ counter, checkout }: { counter: Counter; checkout: Checkout }) {
  const sale = useSale(counter)
  const { terms } = checkout
  const rates = withStandIns(terms.rates)
  const { cap, takesFires, isComplete } = paymentOf(sale, terms)
  const hasKeyboard = useMediaQuery('(pointer: fine)', { noSsr: true })
  // On a phone the sheet rises at the tap with its total, and these follow into their place. With a
  // keyboard the first of them takes the focus, so it can't be late.
  const isDue = useDeferredValue(true, hasKeyboard)
  const qrFires = qrFiresTotal(sale, terms.rates)

  const firstField = isOpen('bs_cash', terms.rates) ? 'bs_cash' : 'cash_usdt'

  const amount = (field: PaymentField, label: string, rate?: string) => {
    const currency = CURRENCY_OF[field]
    const isFires = currency === 'fires'
    const typed = parsePosAmount(sale.payments[field])
    const hasRate = isOpen(field, terms.rates)
    const disabled = !hasRate || (isFires && !takesFires)
    const set = (text: string, isInserted = false) =>
      counter.change(({ payments, inserted }) => {
        const others = inserted.filter((one) => one !== field)
        return {
          payments: {
            ...payments,
            [field]: isFires && parsePosAmount(text) > cap ? String(cap) : text,
          },
          inserted: isInserted ? [...others, field] : others,
        }
      })
    const dollars = isFires ? Math.min(cap, typed) / rates.fires : typed / rates.bs
    return (
      <div className={ROW}>
        <p aria-hidden className="self-end leading-snug font-semibold">
          {label}{' '}
          {rate && hasRate && (
            <span className="text-note font-normal whitespace-nowrap text-soft">
              (Tasa: {rate})
            </span>
          )}
        </p>
        <MoneyField
          isCompact
          isLabelHidden
          {...{ label, disabled }}
          sign={SIGNS[currency]}
          value={sale.payments[field]}
          onChange={(text) => set(text)}
          aside={currency !== 'usdt' && typed > 0 && !disabled && `= ${formatUsd(dollars)}`}
          data-first-focus={(hasKeyboard && field === firstField) || undefined}
          className="row-span-2"
        />
        <button
          type="button"
          disabled={disabled}
          aria-label={`Insertar monto total: ${label}`}
          onClick={() => set(fillRemainingAmount(field, sale, terms), true)}
          // The finger's target takes in the label above it.
          className="relative self-start text-left text-note font-semibold text-accent after:absolute after:inset-x-0 after:-top-6 after:-bottom-1.5 disabled:opacity-50"
        >
          Insertar monto total
        </button>
      </div>
    )
  }

  // As high as they will be, or the total would jump.
  if (!isDue) return <div className={cap > 0 ? 'h-124' : 'h-111'} />
  return (
    <div className="grid gap-2">
      {amount('bs_cash', 'Efectivo Bs')}
      {amount('bs_pos', 'Punto de venta')}
      {amount('bs', 'Pago móvil / Transferencia', formatAmount(rates.bs))}
      <Proof
        label="Referencia Bancaria (opcional)"
        placeholder="Nro. referencia..."
        value={sale.transferReference}
        onChange={(transferReference) => counter.change({ transferReference })}
      />
      {amount('cash_usdt', 'USD (efectivo)')}
      {amount('usdt_tron', 'USDT (Tron)')}
      <Proof
        label="Hash TRON (opcional)"
        placeholder="TXID..."
        value={sale.tronHash}
        onChange={(tronHash) => counter.change({ tronHash })}
      />
      {cap > 0 && (
        <Checkbox
          label="Permitir pagos con Fuegos"
          checked={terms.allowsFires}
          onChange={checkout.allowFires}
        />
      )}
      {amount('fires', 'Fuegos 🔥', rates.fires.toLocaleString('es-VE'))}
      {takesFires && qrFires > 0 && !isComplete && (
        <p className="flex justify-between text-note text-soft">
          Pago QR estimado <b className="text-fire">{formatCount(qrFires)} Fires</b>
        </p>
      )}
    </div>
  )
}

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
