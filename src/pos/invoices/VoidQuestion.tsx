/*
 * Asks why an invoice is voided and sends the answer as a credit note. The form hands the reason
 * to `voiding`, and its success calls `onVoided`, where the surrounding dialog closes itself.
 * Cancelling only tells the parent, which brings the buttons back.
 */
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useForm } from '@/core/writes/useForm'
import type { Invoice } from '@/store/orders/orderRecords'
import { useCreditNote } from '@/store/orders/useCreditNote'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { DialogFooter } from '@/ui/overlays/Dialog'

/**
 * Serves as the placeholder and as the reason that is sent when none is typed, so the cashier sees
 * beforehand what will be recorded.
 */
const USUAL_REASON = 'Anulación desde POS'

/** Stands in place of an invoice's buttons, so that the invoice stays in sight. */
export function VoidQuestion({
  storeId,
  invoice,
  refund,
  onVoided,
  onCancel,
}: {
  storeId: WireId
  invoice: Invoice
  /**
   * An empty text means that there is nothing to say about a refund, and the field then has no
   * hint.
   */
  refund: string
  onVoided: () => void
  onCancel: () => void
}) {
  const voiding = useCreditNote(storeId, invoice, {
    success: 'Factura anulada correctamente (Nota de crédito emitida)',
    failure: 'Error al anular la factura',
    onSuccess: onVoided,
  })
  // The form isn't ready while `voiding.open` holds an outcome, which is shown below the field.
  const form = useForm({
    initial: { reason: '' },
    // A reason of spaces only is trimmed to an empty string and replaced as well.
    send: ({ reason }) => voiding.run(reason.trim() || USUAL_REASON),
    isReady: voiding.open === undefined,
    dropsWork: true,
  })
  return (
    <DialogFooter>
      <Form form={form}>
        <TextField
          autoFocus
          label="Razón de la anulación:"
          placeholder={USUAL_REASON}
          // In the field's hint, so that it is read aloud with the field, which takes the focus.
          hint={refund && <p className="text-body font-semibold text-ink">{refund}</p>}
          {...form.field('reason')}
        />
        <OpenOutcome of={voiding}>{() => 'La anulación de esta factura.'}</OpenOutcome>
        <div className="grid grid-cols-2 gap-3">
          <Button look="quiet" disabled={form.isSending} onClick={onCancel}>
            Cancelar
          </Button>
          <Button look="danger" {...form.submitButton}>
            {form.isSending ? 'Anulando...' : 'Anular'}
          </Button>
        </div>
      </Form>
    </DialogFooter>
  )
}
