import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { typedInto } from '@/core/kept'
import { getBackendErrorMessage } from '@/core/net/failures'
import { normalizeVenezuelanPhone } from '@/core/phones'
import type { DialogControl } from '@/core/screens/dialogPile'
import { digitsOf } from '@/core/typedNumbers'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { A_VISIT_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import {
  customerQueries,
  type FoundCustomer,
  type NewCustomer,
  readsOfCustomers,
} from '@/store/people/customers'
import { registerCustomer } from '@/store/people/registerCustomer'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'

const PREFIXES = ['V', 'E', 'J']

/** What the store knows of the customer with this phone. It fills only fields in which nothing was typed. */
function useKnownByPhone(storeId: WireId, typed = '') {
  const phone = normalizeVenezuelanPhone(typed)
  const { data, isFetching } = useQuery({
    ...customerQueries.search(storeId, phone),
    enabled: typed.length >= 7 && phone.startsWith('+58'),
  })
  const known = data?.find((customer) => customer.phone === phone || customer.phone === typed)
  const parts = known?.ci_full?.split('-') ?? []
  const [prefix = 'V', number = ''] = parts.length === 2 ? parts : []
  return {
    isFetching,
    fields: {
      // One field for both parts: a company's "J" must not be joined to the number of its
      // owner, who has the same phone.
      ci: { prefix, number },
      // A customer whose stored name is their phone number has no name yet.
      full_name: (known?.full_name !== known?.phone && known?.full_name) || '',
      phone: '',
      email: known?.email ?? '',
    },
  }
}

export function NewCustomerForm({
  storeId,
  saleKey,
  onCreated,
  ...control
}: DialogControl & {
  storeId: WireId
  /** The typed text belongs to this sale: the next customer begins with empty fields. */
  saleKey: string
  onCreated: (customer: FoundCustomer) => void
}) {
  const [leftPhone, setLeftPhone] = useState<string>()
  const known = useKnownByPhone(storeId, leftPhone)
  const creating = useWrite({
    send: (customer: NewCustomer) => registerCustomer(storeId, customer),
    refreshes: readsOfCustomers(storeId),
    success: 'Cliente creado correctamente',
    failure: null,
    onSuccess: (customer) => {
      onCreated(customer)
      control.onClose()
    },
  })
  // Kept while typed: the cédula is often copied from a chat, and a cheap phone drops the page then.
  const workName = `new-customer:${saleKey}`
  const form = useForm({
    initial: known.fields,
    // What was typed comes before what is known by the phone, which a family may share.
    typed: useWorkFromBefore(workName, typedInto(known.fields), A_VISIT_MS),
    dropsWork: true,
    check: ({ ci, full_name, phone }) => ({
      'ci.prefix':
        !PREFIXES.includes(ci.prefix) && 'Selecciona un tipo de documento válido (V/E/J).',
      'ci.number': !digitsOf(ci.number) && 'Número de CI obligatorio.',
      full_name: !full_name.trim() && 'El nombre completo es obligatorio.',
      phone: !phone.trim() && 'El teléfono es obligatorio.',
    }),
    send: ({ ci, full_name, phone, email }) =>
      creating.run({
        ci_prefix: ci.prefix,
        ci_number: digitsOf(ci.number),
        full_name: full_name.trim(),
        phone: normalizeVenezuelanPhone(phone),
        email: email.trim() || null,
      }),
  })
  useKeptWork(workName, control.isOpen && form.isChanged ? form.changes : null)
  // A phone that was typed before a reload is looked up at once.
  if (leftPhone === undefined) setLeftPhone(form.values.phone.trim())
  const { ci } = form.values
  const ciField = (part: keyof typeof ci) => ({
    value: ci[part],
    onChange: (value: string) => form.set({ ci: { ...ci, [part]: value } }),
    error: form.errorOf(`ci.${part}`),
  })

  return (
    <Dialog {...control} title="Nuevo cliente POS" ignoresBackdrop isBusy={form.isSending}>
      <Form form={form}>
        {creating.error && (
          <div role="alert">
            <Notice tone="bad">
              {getBackendErrorMessage(creating.error, 'Error al crear cliente')}
            </Notice>
          </div>
        )}
        <div className="grid grid-cols-[5.5rem_1fr] gap-3">
          <SelectField
            label="Tipo"
            {...ciField('prefix')}
            options={PREFIXES.map((value) => ({ value, label: value }))}
          />
          <TextField
            label="Número de CI"
            inputMode="numeric"
            placeholder="12345678"
            {...ciField('number')}
          />
        </div>
        <TextField
          label="Nombre completo"
          placeholder="Nombre y apellido"
          {...form.field('full_name')}
        />
        <TextField
          label="Teléfono"
          type="tel"
          placeholder="Ej: 0412... o +58412..."
          {...form.field('phone')}
          end={known.isFetching && <span className="pr-2 text-note text-soft">Buscando...</span>}
          onBlur={({ target }) => setLeftPhone(target.value.trim())}
        />
        <TextField
          label="Correo (opcional)"
          type="email"
          placeholder="cliente@example.com"
          {...form.field('email')}
        />
        <DialogActions>
          <Button look="quiet" disabled={form.isSending} onClick={control.onClose}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>
            {form.isSending ? 'Guardando...' : 'Guardar cliente'}
          </Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
