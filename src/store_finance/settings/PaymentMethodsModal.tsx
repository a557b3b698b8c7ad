/*
 * Draws one group per payment method, with the name and the instructions that buyers will see. The
 * fields are bound straight to the settings form that the parent passes in, under the keys that
 * `labelOf` and `instructionsOf` give for the method's id. There is no draft here: whatever is
 * typed is at once visible to the card that opened the dialog.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import type { PaymentMethodId } from '@/store/records'
import { Button } from '@/ui/Button'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { instructionsOf, labelOf } from './settingsValues'
import type { SettingsCardProps } from './useSettingsForm'

/**
 * Typed by `PaymentMethodId`, so a new method doesn't compile until it has a text here. These are
 * placeholders only: a field left alone stays empty in the form.
 */
const WHAT_TO_WRITE: Record<PaymentMethodId, string> = {
  bs_cash: 'Instrucciones para pagar en efectivo en Bs (caja, mostrador, etc.)',
  bs_pos: 'Instrucciones para pagar con punto de venta (banco, referencia, etc.)',
  bs_transfer: 'Datos de pago móvil o transferencia en Bs (banco, alias, CI, teléfono, etc.)',
  cash_usdt: 'Notas para pagos en efectivo en USD (en tienda, delivery, etc.)',
  usdt_tron: 'Correo o datos de cuenta USD Tron que verá el cliente',
  fires:
    'Explica cómo funciona el pago con Fuegos en tu tienda o si aplica alguna condición especial',
}

/** Edits the fields of the settings form. Closing the dialog neither saves nor undoes anything. */
export function PaymentMethodsModal({ form, ...control }: DialogControl & SettingsCardProps) {
  // Taken from the form and not from the saved store, so the warning about a hidden method follows
  // currencies that were ticked but not yet saved. A hidden method can still be edited.
  const { currencies } = form.values
  return (
    <Dialog
      {...control}
      width="columns"
      title="Configurar métodos de pago"
      note="Edita el nombre visible y las instrucciones de cada método de pago que verán tus clientes en el checkout de la tienda."
    >
      <div className="grid gap-4 md:grid-cols-2">
        {PAYMENT_METHODS.map(({ id, label, currency }) => (
          <div
            key={id}
            role="group"
            aria-label={label}
            className="grid content-start gap-3 rounded-card border border-line p-4"
          >
            <h3 className="font-semibold">{label}</h3>
            {!currencies.includes(currency) && (
              <p className="text-note text-coin">Tus clientes no lo ven: falta marcar su moneda.</p>
            )}
            <TextField
              label="Nombre que verá el cliente"
              placeholder={label}
              {...form.field(labelOf(id))}
            />
            <TextArea
              label="Datos e instrucciones"
              placeholder={WHAT_TO_WRITE[id]}
              {...form.field(instructionsOf(id))}
            />
          </div>
        ))}
      </div>
      <DialogActions>
        <Button onClick={control.onClose}>Listo</Button>
      </DialogActions>
    </Dialog>
  )
}
