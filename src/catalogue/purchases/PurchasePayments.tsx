/*
 * Shows the payments of one purchase and, to those who may add one, a form for the next. The table
 * has its own query, while the debt comes from the parent as `owed`. Typed texts stay in the kept
 * form until sending, when `paymentOf` turns them into the record that `useAddPurchasePayment`
 * sends. Meanwhile the form works out what the payment is worth in dollars and what would be left
 * to pay.
 */
import { useQuery } from '@tanstack/react-query'
import { RefreshCw } from 'lucide-react'
import { withCentury } from '@/core/dates/dayRange'
import { yearDoubt } from '@/core/dates/typedYear'
import { formatAmount, formatBs, formatDate, formatTime, formatUsd } from '@/core/format'
import { positive, toCents, toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { purchaseQueries } from '@/store/stock/purchaseQueries'
import type { NewPurchasePayment, PurchasePayment } from '@/store/stock/purchaseRecords'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { NoRows } from '@/ui/lists/Loaded'
import { useAddPurchasePayment } from './purchaseWrites'
import { methodLabel } from './supplierPaymentMethods'

/**
 * Shared by the section and its form, so that the section can pass everything but `mayAdd`
 * straight on.
 */
interface OfInvoice {
  storeId: WireId
  invoiceId: WireId
  /** What the store still owes, in dollars. */
  owed: number
}

/** The day of a payment, with its time if there is one: a picked day has none. */
const paidAt = ({ paid_at }: PurchasePayment) =>
  paid_at?.includes(':') ? `${formatDate(paid_at)} ${formatTime(paid_at)}` : formatDate(paid_at)

/**
 * Empty texts show a dash, and a payment without a currency counts as USDT.
 */
const COLUMNS: Column<PurchasePayment>[] = [
  { title: 'Fecha', cell: (row) => paidAt(row) || '-' },
  { title: 'Método', cell: (row) => methodLabel(row.method) || '-' },
  { title: 'Divisa', cell: (row) => (row.currency || 'usdt').toUpperCase() },
  { title: 'Referencia', cell: (row) => row.reference || '-' },
  { title: 'Notas', cell: (row) => row.notes || '-' },
  {
    title: 'Monto (Original)',
    isNumber: true,
    // Falls back to the dollars only if the original amount is null or undefined; an original of 0
    // stays 0.
    cell: (row) => formatAmount(row.amount_original ?? row.amount_usdt),
  },
  {
    title: 'Monto (USD)',
    isNumber: true,
    isMain: true,
    cell: (row) => formatAmount(row.amount_usdt),
  },
]

export function PurchasePayments({ mayAdd, ...invoice }: OfInvoice & { mayAdd: boolean }) {
  // "Actualizar" reads this query alone again; `owed` is a prop and doesn't change by that.
  const payments = useQuery(purchaseQueries.payments(invoice.storeId, invoice.invoiceId))
  return (
    <Section
      title="Pagos"
      action={
        <Button
          look="quiet"
          size="small"
          icon={<RefreshCw />}
          className="print:hidden"
          isBusy={payments.isFetching}
          onClick={() => void payments.refetch()}
        >
          Actualizar
        </Button>
      }
    >
      {mayAdd && <PaymentForm {...invoice} />}
      <DataTable
        label="Pagos"
        isPrinted
        read={payments}
        columns={COLUMNS}
        keyOf={({ id }) => id}
        skeleton={<NoRows>Cargando pagos...</NoRows>}
        failure="No se pudo cargar el historial de pagos"
        empty="Aún no hay pagos registrados."
      />
    </Section>
  )
}

const CURRENCIES = [
  { value: 'usdt', label: 'USDT / USD' },
  { value: 'bs', label: 'Bs (VES)' },
] as const

/**
 * All fields are texts, as typed. The cast widens the currency to every value that a payment may
 * have; otherwise its type would be a plain string.
 */
const BLANK = {
  day: '',
  currency: 'usdt' as NewPurchasePayment['currency'],
  method: '',
  reference: '',
  notes: '',
  amount: '',
  rate: '',
}

/**
 * 4000 Bs at a rate of 40 go out with `amount_usdt` null, original 4000 and rate 40; 25 dollars go
 * out as 25 in both amounts with rate 1. A rate typed before switching back to dollars is thus
 * ignored. Empty texts and an empty day are sent as null.
 */
const paymentOf = ({ currency, ...typed }: typeof BLANK): NewPurchasePayment => ({
  currency,
  amount_usdt: currency === 'bs' ? null : toNumber(typed.amount),
  amount_original: toNumber(typed.amount),
  exchange_rate: currency === 'bs' ? toNumber(typed.rate) : 1,
  paid_at: withCentury(typed.day) || null,
  method: typed.method || null,
  reference: typed.reference || null,
  notes: typed.notes || null,
})

function PaymentForm({ storeId, invoiceId, owed }: OfInvoice) {
  // The key holds the invoice's id, so a payment typed for one purchase doesn't turn up in the
  // form of another.
  const form = useKeptForm({
    keptAs: `purchase-payment:${invoiceId}`,
    lastsMs: AN_HOUR_MS,
    initial: BLANK,
    // False means that a field is fine, a text is its objection. The rate only counts for
    // bolívares, as its field is hidden for dollars and couldn't be corrected there.
    check: ({ amount, currency, rate }) => ({
      amount: !positive(amount) && 'Monto inválido',
      rate: currency === 'bs' && !positive(rate) && 'Tasa inválida',
    }),
    // `payment` is declared below, because it needs `form.reset`. This works as the function only
    // reads it on sending, after the render has set it; reading it directly here would throw. The
    // written return type keeps the types of the two from depending on each other in a circle.
    send: (typed): Promise<boolean> => payment.run(paymentOf(typed)),
  })
  const payment = useAddPurchasePayment(storeId, invoiceId, form.reset)
  const isInBs = form.values.currency === 'bs'
  const { amount, rate } = form.values
  // Bolívares are divided by the typed rate: 4000 at 40 are 100 dollars. An empty or zero rate
  // becomes Infinity, so the result is 0 and the hint below stays hidden, instead of showing an
  // endless sum.
  const dollars = toNumber(amount) / (isInBs ? toNumber(rate) || Infinity : 1)
  // Subtracting in cents avoids the remainders of decimal fractions: 100.10 owed less 30.05 is
  // (10010 - 3005) / 100 = 70.05. Typing 120 against a debt of 100 gives -20, which hides the
  // hint, while paying exactly the debt gives 0 and still shows it.
  const left = (toCents(owed) - toCents(dollars)) / 100
  return (
    <div className="grid gap-3 print:hidden">
      <OpenOutcome of={payment}>
        {({ currency, amount_original }) =>
          `El pago de ${(currency === 'bs' ? formatBs : formatUsd)(amount_original)} se envió, pero no llegó la respuesta. No lo repitas: lo estamos comprobando.`
        }
      </OpenOutcome>
      <Form
        form={form}
        label="Nuevo pago"
        isClosed={payment.isClosed}
        className="grid grid-cols-2 gap-3 rounded-card border border-line p-3 md:grid-cols-4"
      >
        <TextField
          label="Fecha"
          type="date"
          doubt={yearDoubt(form.values.day)}
          {...form.field('day')}
        />
        <SelectField label="Divisa" options={CURRENCIES} {...form.field('currency')} />
        <TextField label="Método" {...form.field('method')} />
        <TextField label="Referencia" autoComplete="off" {...form.field('reference')} />
        <TextField
          label="Notas"
          className={isInBs ? 'max-md:col-span-2' : 'md:col-span-2'}
          {...form.field('notes')}
        />
        <MoneyField
          isCompact
          label="Monto"
          placeholder={isInBs ? 'Monto Bs' : 'Monto USD'}
          {...form.field('amount')}
        />
        {isInBs && (
          <MoneyField
            isCompact
            label="Tasa Bs/USD"
            placeholder="Tasa"
            decimals={4}
            {...form.field('rate')}
          />
        )}
        <Button {...form.submitButton} className="self-start max-md:col-span-2 md:mt-6">
          Agregar
        </Button>
        {/* A payment can't be changed later, and a slip could end the whole debt: so the rest is shown before. */}
        {dollars > 0 && left >= 0 && (
          <p className="col-span-full text-note text-soft">
            Son {formatUsd(dollars)}: quedan {formatUsd(left)} por pagar. Revísalo: después no se
            puede cambiar.
          </p>
        )}
      </Form>
    </div>
  )
}
