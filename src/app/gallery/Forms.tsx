/*
 * Runs one supplier form in two settings: in a card, where its record arrives later, and in a
 * dialog, where it starts blank. The form checks its input, waits as a server would, then refuses
 * or accepts. Nothing is stored, so the record held here stays as it was.
 */
import { useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { pause } from '@/core/pause'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { Badge } from '@/ui/Badge'
import { Button, buttonClass } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'

/**
 * Also gives the record its type.
 */
const BLANK = { name: '', email: '', isActive: true }
const STORED = { name: 'Molinos del Sur', email: 'ventas@molinos.example', isActive: true }

/**
 * Without a record the form starts from the blank one but isn't ready. A caller that wants an
 * empty form for a new supplier must therefore pass BLANK, as the dialog does.
 */
function SupplierForm({ record, onSaved }: { record?: typeof BLANK; onSaved?: () => void }) {
  const form = useForm({
    initial: record ?? BLANK,
    isReady: record !== undefined,
    // A valid field yields false, an invalid one its message. A name of spaces is trimmed to
    // nothing and so counts as missing.
    check: ({ name, email }) => ({
      name: !name.trim() && 'Escribe el nombre',
      email: !email.includes('@') && 'Email inválido',
    }),
    // Returns whether the record was accepted. For example, "usado@x" passes the check above,
    // waits 300 ms and is then refused at its field.
    send: async ({ email }, changes) => {
      await pause(300)
      if (email.startsWith('usado@')) {
        form.refuse('email', 'Ese correo ya está en uso')
        return false
      }
      // Names the changed fields: after edits to both texts it reads "Guardado: name, email".
      toast.success(`Guardado: ${Object.keys(changes).join(', ')}`)
      onSaved?.()
      return true
    },
  })
  return (
    <Form form={form} label="Proveedor">
      <TextField label="Nombre" {...form.field('name')} />
      <TextField label="Correo" hint="Prueba con usado@…" {...form.field('email')} />
      <Checkbox label="Activo" {...form.toggle('isActive')} />
      <div className="flex items-center justify-end gap-3">
        {form.isChanged && <Badge tone="warning">Sin guardar</Badge>}
        <Button {...form.submitButton}>Guardar</Button>
      </div>
    </Form>
  )
}

export function Forms() {
  // Undefined until the button sets it, which is what keeps the card's form waiting.
  const [record, setRecord] = useState<typeof BLANK>()
  const [isAdding, setIsAdding] = useState(false)
  const close = () => setIsAdding(false)
  return (
    <Section title="Formularios">
      <Card>
        <SupplierForm record={record} />
      </Card>
      <div className="flex flex-wrap gap-3">
        <Button look="quiet" onClick={() => setRecord(STORED)}>
          Llega el registro
        </Button>
        <Button look="quiet" onClick={() => setIsAdding(true)}>
          En un diálogo
        </Button>
        <Link to={paths.login()} className={buttonClass({ look: 'plain' })}>
          Ir a otra pantalla
        </Link>
      </div>
      <Dialog isOpen={isAdding} title="Nuevo proveedor" onClose={close}>
        <SupplierForm record={BLANK} onSaved={close} />
      </Dialog>
    </Section>
  )
}
