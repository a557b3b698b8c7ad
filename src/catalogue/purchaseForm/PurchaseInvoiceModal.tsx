/*
 * Holds the whole purchase form in a dialog. One hook makes the form object with the draft, the
 * reads, the totals and the sending state, and each section gets that same object, so an edit in
 * one reaches the figures of the others. Form and the submit button share its sending part, while
 * saving and onSent come from the caller and pass through to the hook.
 */
import { formatUsd } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import type { DashboardTabProps } from '@/store/dashboard'
import { Button } from '@/ui/Button'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { Dialog, DialogFooter } from '@/ui/overlays/Dialog'
import { mayLeave } from '@/ui/overlays/unsavedWork'
import { OpenPurchase } from '../purchases/OpenPurchase'
import type { PurchaseSaving } from '../purchases/purchaseWrites'
import { InvoiceImageBar } from './InvoiceImageBar'
import { PurchaseHeaderSection } from './PurchaseHeaderSection'
import { PurchaseLinesTable } from './PurchaseLinesTable'
import { PurchasePaymentMethodsPanel } from './PurchasePaymentMethodsPanel'
import { PurchaseSummaryPanel } from './PurchaseSummaryPanel'
import { usePurchaseInvoiceForm } from './usePurchaseInvoiceForm'

/**
 * Pairs a read's name in the form with the message for its failure. Reads are checked one by one,
 * so two failures show two messages, and the fields stay on screen below them.
 */
const UNREAD = [
  ['suppliers', 'No pudimos cargar los proveedores'],
  ['products', 'No pudimos cargar los productos'],
  ['ingredients', 'No pudimos cargar los ingredientes'],
] as const

/**
 * The remaining props go to the Dialog as its control; the hook also needs isOpen, and the cancel
 * button onClose.
 */
export function PurchaseInvoiceModal({
  dashboard,
  saving,
  onSent,
  ...control
}: DashboardTabProps &
  DialogControl & {
    saving: PurchaseSaving
    /** Called when the invoice of this form is sent, so that its outcome may close the form. */
    onSent: () => void
  }) {
  // The hook is called outside the Dialog, so the form's state doesn't depend on whether the
  // Dialog mounts its children.
  const form = usePurchaseInvoiceForm(dashboard, { saving, onSent, isOpen: control.isOpen })
  // While isSaving holds, the dialog is busy and cancelling is disabled; isAwaiting only makes the
  // submit button busy. A closed form disables its fieldset and with it the controls inside, but
  // the footer is outside, so one can still cancel if mayLeave agrees.
  const { sending, isSaving, reads } = form
  return (
    <Dialog {...control} title="Nueva Orden de Compra" width="sheet" isBusy={isSaving}>
      <Form form={sending} className="grid grid-cols-1 gap-4">
        {UNREAD.filter(([name]) => hasFailed(reads[name])).map(([name, failure]) => (
          <ReadFailure key={name} read={reads[name]} failure={failure} />
        ))}
        <fieldset disabled={form.isClosed} className="grid min-w-0 grid-cols-1 gap-5">
          <PurchaseHeaderSection form={form} />
          <InvoiceImageBar form={form} />
          <PurchaseLinesTable form={form} />
          <div className="grid items-start gap-5 lg:grid-cols-[3fr_2fr]">
            <PurchasePaymentMethodsPanel form={form} />
            <PurchaseSummaryPanel form={form} />
          </div>
        </fieldset>
        <DialogFooter className="grid gap-3 border-t border-line">
          <OpenPurchase saving={saving} />
          <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
            <p className="mr-auto flex items-baseline justify-between gap-3 text-soft max-sm:w-full">
              Total <b className="text-title text-ink">{formatUsd(form.totals.total.usd)}</b>
            </p>
            <Button
              look="quiet"
              disabled={isSaving}
              onClick={() => mayLeave() && control.onClose()}
            >
              Cancelar
            </Button>
            <Button
              {...sending.submitButton}
              isBusy={isSaving || form.isAwaiting}
              className="max-sm:flex-1"
            >
              {isSaving ? 'Guardando...' : 'Registrar compra'}
            </Button>
          </div>
        </DialogFooter>
      </Form>
    </Dialog>
  )
}
