/*
 * Draws the two dialogs about a purchase request: its details with the payment proof, and the form
 * that rejects it with an optional reason. Neither writes to the server itself: the form hands the
 * reason to onReject and closes once that resolves to true. Cancelling has its own callback beside
 * onClose, so the caller can lead somewhere other than a closed dialog.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { Button } from '@/ui/Button'
import { TextArea } from '@/ui/fields/TextField'
import { Figures } from '@/ui/Figures'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { sourceOf } from '../cards/pictures'
import type { RafflePurchaseRequest } from '../records'
import { aboutRequest } from './decisions'

export function RequestDetails({
  request: { buyerProfile, requestData, numbers },
  ...control
}: DialogControl & { request: RafflePurchaseRequest }) {
  // Both records may be missing. The empty objects let each field come out undefined instead of
  // throwing.
  const { paymentProofBase64: proof, notes } = requestData ?? {}
  const { displayName, fullName, phone, email } = buyerProfile ?? {}
  // The name and the numbers have a fallback, so their rows are there even for an empty request.
  // Full name, phone and email have none, and the filter below drops them when they are empty.
  const facts = [
    { label: 'Nombre:', value: displayName || 'No especificado' },
    { label: 'Nombre completo:', value: fullName },
    { label: 'Teléfono:', value: phone },
    { label: 'Email:', value: email },
    { label: 'Números:', value: numbers?.join(', ') || '-' },
  ]
  return (
    <Dialog {...control} title="Detalles de Solicitud">
      <div className="grid grid-cols-1 gap-3 break-words">
        <Figures figures={facts.filter(({ value }) => value)} />
        {proof && (
          <figure>
            <figcaption className="mb-1 text-soft">Comprobante:</figcaption>
            <img src={sourceOf(proof)} alt="Comprobante de pago" className="w-full rounded-field" />
          </figure>
        )}
        {notes && (
          <p>
            <span className="text-soft">Notas:</span> {notes}
          </p>
        )}
      </div>
      <DialogActions>
        <Button look="quiet" onClick={control.onClose}>
          Cerrar
        </Button>
      </DialogActions>
    </Dialog>
  )
}

export function RejectionDialog({
  request,
  onReject,
  onCancel,
  ...control
}: DialogControl & {
  request: RafflePurchaseRequest
  /**
   * Resolves to whether the rejection went through; false leaves the dialog open.
   */
  onReject: (reason: string) => Promise<boolean>
  onCancel: () => void
}) {
  // The key holds the requestId, so a reason begun for one request doesn't turn up in the form of
  // another.
  const form = useKeptForm({
    // The reason is kept: the host looks the payment up in the bank's application, and the phone
    // may drop this page.
    keptAs: `raffle-rejection:${request.requestId}`,
    isOpen: control.isOpen,
    initial: { reason: '' },
    dropsWork: true,
    async send({ reason }) {
      // Closing must wait for the answer: after a failure the host still has the form and can send
      // again. An empty field is sent as "No especificada".
      if (!(await onReject(reason || 'No especificada'))) return false
      control.onClose()
    },
  })
  return (
    <Dialog
      {...control}
      title="Rechazar Solicitud"
      note={aboutRequest(request).filter(Boolean).join(', ')}
      isBusy={form.isSending}
    >
      <Form form={form}>
        <TextArea
          label="Razón del rechazo (opcional)"
          placeholder="Ej: Datos incorrectos, pago no verificado..."
          {...form.field('reason')}
        />
      </Form>
      <DialogActions>
        <Button look="quiet" disabled={form.isSending} onClick={onCancel}>
          Cancelar
        </Button>
        <Button look="danger" {...form.submitButton}>
          {form.isSending ? 'Rechazando...' : 'Rechazar'}
        </Button>
      </DialogActions>
    </Dialog>
  )
}
