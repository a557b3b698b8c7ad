/*
 * Issues a credit note for a whole invoice after asking for a reason. The form checks the reason
 * and hands it to the credit note's write, which closes the dialog on success. While an earlier
 * attempt has an open outcome, the form isn't ready, and that outcome is shown above the buttons.
 */
import { useQuery } from '@tanstack/react-query'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useForm } from '@/core/writes/useForm'
import { orderQueries } from '@/store/orders/orderQueries'
import { buyerOf, isCancelled } from '@/store/orders/orderStatus'
import { refundOnVoid } from '@/store/orders/refunds'
import { useCreditNote } from '@/store/orders/useCreditNote'
import { Button } from '@/ui/Button'
import { TextArea } from '@/ui/fields/TextField'
import { Dialog, DialogActions, DialogPoint } from '@/ui/overlays/Dialog'
import { invoiceLine } from './invoiceLine'
import type { InvoiceDialogProps } from './InvoiceModals'

export function VoidDialog({ storeId, order: opened, isOpen, onClose }: InvoiceDialogProps) {
  // Read again, as a colleague may have taken a payment that now has to go back.
  const order = useQuery(orderQueries.current(storeId, opened)).data ?? opened
  // Gets the newest order rather than the opened one, the same that the refund below is worked out
  // from.
  const voiding = useCreditNote(storeId, order, {
    success: (answer) => {
      // The answer, the note in it and its number may each be missing; the message then does
      // without the number.
      const number = answer?.credit_note?.credit_note_number
      return number ? `Nota de crédito #${number} emitida` : 'Nota de crédito emitida'
    },
    failure: 'No se pudo emitir la nota de crédito',
    onSuccess: onClose,
  })
  const form = useForm({
    initial: { reason: '' },
    // A reason of spaces alone is refused, as it is empty after trimming. `send` trims again, so `
    // error ` is stored as `error`. The check gives false where there is no error.
    check: ({ reason }) => ({ reason: !reason.trim() && 'Debes indicar un motivo' }),
    send: ({ reason }) => voiding.run(reason.trim()),
    isReady: voiding.open === undefined,
    dropsWork: true,
  })

  // For a cancelled order, the refund was told when it was cancelled.
  const refund = !isCancelled(order.status) && refundOnVoid(order, buyerOf(order))
  // `refund` is false for a cancelled order, which leaves its line out. The invoice itself can
  // still get a credit note then.
  return (
    <Dialog
      {...{ isOpen, onClose }}
      title="Emitir nota de crédito"
      note={invoiceLine(order)}
      isBusy={form.isSending}
    >
      <Form form={form}>
        <DialogPoint className="grid gap-4">
          <p className="text-soft">
            La factura original queda intacta y se emitirá una{' '}
            <strong className="text-bad">Nota de Crédito total</strong> con ajuste de caja B1.
          </p>
          {refund && <p className="font-semibold">{refund}</p>}
        </DialogPoint>
        <TextArea label="Motivo (obligatorio)" {...form.field('reason')} />
        <OpenOutcome of={voiding}>{() => 'La nota de crédito de esta factura.'}</OpenOutcome>
        <DialogActions>
          <Button look="quiet" disabled={form.isSending} onClick={onClose}>
            Cancelar
          </Button>
          <Button look="danger" {...form.submitButton}>
            Emitir NC
          </Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
