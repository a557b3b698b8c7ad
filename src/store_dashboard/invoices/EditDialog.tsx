/*
 * Edits the details and the payment of an invoice without touching its items or totals. The order
 * is read again on opening and turned into form texts; on saving, the texts are merged into the
 * newest order and sent together with the payment state that the user had in view. Each amount is
 * the whole sum for its method, so a further part has to be added to the amount shown. That is why
 * two people entering parts at once matter here: typed amounts are held against the order in
 * `seen`, and a conflict brings in the stored order before the next try.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatUsd } from '@/core/format'
import { statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { toCents } from '@/core/numbers'
import { Form } from '@/core/writes/Form'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { UnsavedNote } from '@/core/writes/UnsavedNote'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import { CURRENCIES } from '@/store/money/currencies'
import { methodsOnPaper, sentAs } from '@/store/money/paymentMethods'
import { useKnownRates } from '@/store/money/useRates'
import { orderQueries, readsOfOrders } from '@/store/orders/orderQueries'
import type { InvoiceEdit } from '@/store/orders/orderRecords'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import {
  amountError,
  changeIn,
  editFormOf,
  hasAmount,
  type InvoiceEditForm,
  isInPlace,
  partsIn,
  toInvoiceEdit,
  withoutChanged,
} from './invoiceEdit'
import { invoiceLine } from './invoiceLine'
import type { InvoiceDialogProps } from './InvoiceModals'

const SOURCES = ['pos', 'pos_qr', 'storefront'].map((value) => ({ value, label: value }))
const WIDE = 'col-span-full'

export function EditDialog({ storeId, order: opened, isOpen, onClose }: InvoiceDialogProps) {
  // Read again, so that the edit doesn't overwrite a payment that has just come.
  const current = useQuery(orderQueries.current(storeId, opened))
  // Until the new read has come, the order from the list fills the form. `seen` follows this value
  // while no amount is typed and nothing is being sent, and stands still from the first typed
  // amount on.
  const order = current.data ?? opened
  // The order as it was when the amounts were typed: a colleague may have entered another part since.
  const [seen, setSeen] = useState(order)
  const parts = partsIn(order)
  const rates = useKnownRates()
  const saving = useWrite({
    send: ({ edit, typed }: { edit: InvoiceEdit; typed: Partial<InvoiceEditForm> }) =>
      // After a lost answer the order is checked, so that the same amount isn't added twice.
      orFoundInPlace<unknown>(
        http.patch(apiPath`/api/store/order/${order.id}/invoice`, edit),
        async () => {
          // Only the typed fields are compared, and amounts as numbers: a typed `5.0` is found in
          // a stored 5. If one field differs, the result is false and the edit doesn't count as
          // stored.
          const now = await storedNow(orderQueries.current(storeId, opened))
          return now && isInPlace(now, typed)
        },
      ),
    refreshes: readsOfOrders(storeId),
    success: 'Factura actualizada',
    failure: 'No se pudo actualizar',
    onSuccess: onClose,
    // On a 409, the HTTP status for a conflict, the dialog stays open and takes over the newest
    // order, so that the user can check the amounts and save again.
    onFailure: (error) => statusOf(error) === 409 && void showNewest(),
  })
  // Kept while the reference is looked up in the bank's app. The name holds the payment's state, so that
  // amounts aren't restored after a colleague has entered the payment.
  const form = useKeptForm({
    keptAs: `invoice:${opened.id}:${opened.payment_status}`,
    lastsMs: AN_HOUR_MS,
    isOpen,
    initial: editFormOf(order),
    check: amountError,
    // Fields are merged into `order`, the latest one known, but `payment_seen` comes from `seen`.
    // If a new read shows a colleague's payment after an amount was typed, the edit still names
    // the older state, and the two can be told apart. Taking it from `order` would hide that the
    // amount was typed without knowing of the payment.
    send: (values, typed) => {
      const { payment_method, payment_status } = seen
      const payment_seen = { payment_method, payment_status }
      return saving.run({ edit: { ...toInvoiceEdit(order, values), payment_seen }, typed })
    },
  })
  /** Whether the amounts were restored after the phone had dropped the page. */
  const isAddedBefore = form.isRestored && hasAmount(form.changes)
  // Counts only once an amount was typed, so that opening an invoice that was already overpaid
  // doesn't bring up the note on change.
  const change = hasAmount(form.changes) ? changeIn(order, form.values, rates) : 0
  if (!form.isSending && seen !== order && !hasAmount(form.changes)) setSeen(order)

  /** Shows the stored order. Amounts that a colleague has changed replace the typed ones. */
  async function showNewest(): Promise<void> {
    const { data: newest } = await current.refetch()
    if (!newest) return
    // Typed texts stay, and so do amounts whose stored value is the same in both orders. If `bs`
    // and `cash_usdt` were typed and a colleague has changed only the cash, `bs` is kept and the
    // cash shows the stored amount. If the payment status has changed, no typed amount is kept.
    form.amend((typed) => withoutChanged(typed, seen, newest))
    // From here on the newest order counts as seen, so that the next save names its payment state
    // and not the outdated one.
    setSeen(newest)
  }

  // The amount fields come from the same `methodsOnPaper` list as the amounts that are checked and
  // sent, so a new method needs no change here. The hint to add a further part is left out for
  // restored amounts, which may already contain it.
  return (
    <Dialog
      {...{ isOpen, onClose }}
      width="wide"
      title="Editar factura (Fase 1)"
      note={invoiceLine(order)}
      isBusy={form.isSending}
    >
      <Form form={form}>
        <p className="text-soft">Solo metadata + cliente/pago. No modifica items ni totales.</p>
        {form.isRestored && <UnsavedNote />}
        {toCents(parts) > 0 && (
          <p className="text-coin">
            Ya pagó {formatUsd(parts)}.
            {!isAddedBefore && ' Si paga otra parte, súmala al monto que ves.'}
          </p>
        )}
        <div className="grid grid-cols-1 gap-4 sm:grid-cols-2">
          <TextField label="Mesa" {...form.field('table_number')} />
          <TextField label="Cliente (user_id)" {...form.field('customer_id')} />
          <TextArea label="Notas" rows={2} className={WIDE} {...form.field('notes')} />
          <SelectField
            label="Pago: source"
            placeholder="(sin especificar)"
            options={SOURCES}
            {...form.field('source')}
          />
          <TextField label="Pago: referencia" {...form.field('reference')} />
          <TextField label="Pago: notas" className={WIDE} {...form.field('payment_notes')} />
          {methodsOnPaper().map(({ id, currency }) => (
            <MoneyField
              key={id}
              label={`Pago: ${sentAs(id)}`}
              sign={CURRENCIES[currency].sign}
              placeholder=""
              {...form.field(sentAs(id))}
            />
          ))}
          <TextField label="Pago: usdt_tron_hash" className={WIDE} {...form.field('tron_hash')} />
          <TextField
            label="Delivery: address"
            className={WIDE}
            {...form.field('delivery_address')}
          />
          <TextField
            label="Delivery: driver_id (user_id)"
            className={WIDE}
            {...form.field('driver_id')}
          />
        </div>
        {change > 0 && (
          <p className="text-coin">
            Son {formatUsd(change)} de más: la caja los cuenta como cambio que diste en efectivo. Si
            pagan otra factura, anótalos en ella.
          </p>
        )}
        <DialogActions>
          <Button look="quiet" disabled={form.isSending} onClick={() => form.leave(onClose)}>
            Cerrar
          </Button>
          <Button {...form.submitButton}>Guardar</Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
