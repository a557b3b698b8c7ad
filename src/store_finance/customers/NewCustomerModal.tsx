/*
 * Registers a customer of the store from a form in a dialog. The draft is kept under a key that
 * holds the store, so one store's draft doesn't turn up in another. Submitting first checks the
 * fields here and then runs the write, which refreshes the customer reads and closes the dialog on
 * success. While it runs, the dialog is marked busy and its cancel button is off.
 */
import { useRef } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { digitsOf } from '@/core/typedNumbers'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { A_VISIT_MS } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import { type NewCustomer, readsOfCustomers } from '@/store/people/customers'
import { registerCustomer } from '@/store/people/registerCustomer'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'

const PREFIXES = ['V', 'E', 'J'].map((value) => ({ value, label: value }))
const NOTHING_TYPED = { ci_prefix: 'V', ci_number: '', full_name: '', phone: '', email: '' }

export function NewCustomerModal({ storeId, ...control }: DialogControl & { storeId: WireId }) {
  // Gives the submit handler the input itself, since the e-mail is checked by the browser's own
  // rule for type="email".
  const emailField = useRef<HTMLInputElement>(null)
  const create = useWrite({
    send: (customer: NewCustomer) => registerCustomer(storeId, customer),
    refreshes: readsOfCustomers(storeId),
    success: 'Cliente registrado',
    failure: 'Error al registrar cliente',
    onSuccess: control.onClose,
  })
  const form = useKeptForm({
    keptAs: `customer:${storeId}`,
    lastsMs: A_VISIT_MS,
    isOpen: control.isOpen,
    initial: NOTHING_TYPED,
    dropsWork: true,
    send: (typed) => {
      // An empty e-mail passes, as the field isn't required; "ana@" stops here with the browser's
      // message. Comparing with false lets a missing element through, for which the call gives
      // undefined.
      if (emailField.current?.reportValidity() === false) return false
      // With both name and number missing, the toast asks for the name first. The number is
      // already bare digits, because its field strips the rest during typing: "12.345" is kept as
      // "12345".
      if (typed.full_name.trim() && typed.ci_number) return create.run(typed)
      toast.error(typed.full_name.trim() ? 'CI obligatorio' : 'Nombre obligatorio')
      return false
    },
  })
  return (
    <Dialog {...control} title="Nuevo Cliente" ignoresBackdrop isBusy={create.isRunning}>
      <Form form={form}>
        <div className="grid grid-cols-[5.5rem_1fr] gap-3">
          <SelectField label="Tipo" options={PREFIXES} {...form.field('ci_prefix')} />
          <TextField
            label="Cédula"
            placeholder="Cédula"
            inputMode="numeric"
            data-first-focus
            {...form.field('ci_number')}
            onChange={(text) => form.set({ ci_number: digitsOf(text) })}
          />
        </div>
        <TextField label="Nombre completo" {...form.field('full_name')} />
        <TextField label="Teléfono (opcional)" type="tel" {...form.field('phone')} />
        <TextField
          label="Email (opcional)"
          type="email"
          ref={emailField}
          {...form.field('email')}
        />
        <DialogActions>
          <Button look="quiet" disabled={create.isRunning} onClick={control.onClose}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>
            {create.isRunning ? 'Guardando...' : 'Guardar Cliente'}
          </Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
