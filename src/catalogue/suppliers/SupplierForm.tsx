/*
 * Holds the name and contact fields shared by creating and correcting a supplier, while the caller
 * supplies the RIF part and the write. Stored values become plain texts for the inputs, and on
 * saving they become trimmed fields again. The caller gets a function instead of the fields, so it
 * can choose which stored supplier the changes are laid over.
 */
import type { ReactNode } from 'react'
import { Form } from '@/core/writes/Form'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import type { Supplier, SupplierFields } from '@/store/stock/purchaseRecords'
import { Button } from '@/ui/Button'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { DialogActions } from '@/ui/overlays/Dialog'

/**
 * Null and missing values become '', so that the inputs and the trimming below deal with text
 * alone. Without a supplier all the fields start empty.
 */
const valuesOf = (supplier: Partial<Supplier> = {}) => ({
  name: supplier.name ?? '',
  contact_name: supplier.contact_name ?? '',
  phone: supplier.phone ?? '',
  email: supplier.email ?? '',
  address: supplier.address ?? '',
})

function fieldsOf({ name, ...contact }: ReturnType<typeof valuesOf>): SupplierFields {
  // A contact field of blanks is left out of the body: name " Molinos ", phone " 0414 " and email
  // "" give { name: 'Molinos', phone: '0414' }.
  const filled = Object.entries(contact).flatMap(([field, text]) =>
    text.trim() ? [[field, text.trim()]] : [],
  )
  return { name: name.trim(), ...Object.fromEntries(filled) }
}

/** The fields of a supplier below the RIF, which is given as `children`. */
export function SupplierForm({
  keptAs = null,
  isOpen,
  supplier,
  saveText,
  onSave,
  onCancel,
  children,
}: {
  /** The name under which a new supplier's fields are kept if the phone drops the page. */
  keptAs?: string | null
  isOpen?: boolean
  supplier?: Supplier
  saveText: string
  /** Gets a function that lays what was typed over the supplier as it is stored by then. */
  onSave: (over: (today?: Supplier) => SupplierFields) => Promise<boolean>
  onCancel: () => void
  children: ReactNode
}) {
  const form = useKeptForm({
    keptAs,
    lastsMs: AN_HOUR_MS,
    isOpen,
    initial: valuesOf(supplier),
    // Each entry is false or the message to show. The email's pattern is optional as a whole, so
    // an empty one passes, as does "a@b", while "a@" and "a b@c" do not.
    check: ({ name, email }) => ({
      name: !name.trim() && 'El nombre del proveedor es obligatorio',
      email: !/^([^\s@]+@[^\s@]+)?$/.test(email.trim()) && 'Email inválido',
    }),
    // The changes come last, so they win over the stored values. A new supplier has no today, and
    // the changes then lie over empty fields.
    send: (_, changes) => onSave((today) => fieldsOf({ ...valuesOf(today), ...changes })),
  })
  return (
    <Form form={form}>
      {children}
      <TextField label="Nombre" required autoComplete="off" {...form.field('name')} />
      <TextField label="Persona de contacto" autoComplete="off" {...form.field('contact_name')} />
      <div className="grid gap-4 sm:grid-cols-2">
        <TextField label="Teléfono" type="tel" autoComplete="off" {...form.field('phone')} />
        <TextField label="Email" type="email" autoComplete="off" {...form.field('email')} />
      </div>
      <TextArea label="Dirección" rows={2} {...form.field('address')} />
      <DialogActions>
        <Button look="quiet" disabled={form.isSending} onClick={() => form.leave(onCancel)}>
          Cancelar
        </Button>
        <Button {...form.submitButton}>{form.isSending ? 'Guardando…' : saveText}</Button>
      </DialogActions>
    </Form>
  )
}
