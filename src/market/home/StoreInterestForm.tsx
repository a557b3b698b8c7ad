/*
 * Shows the dialog in which a visitor asks for a store, and posts the answers to the public
 * store-interest endpoint. The entries live in a kept form. A submit lets the browser check the
 * email field, then trims the entries, looks for the first objection and only then runs the write.
 * A refusal or a failed write leaves the dialog open with its text, while a success closes it and
 * empties the form.
 */
import { useRef } from 'react'
import { http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { Chip } from '@/ui/Chip'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import type { HeardFromChannel, StoreInterestRequest } from '../records'

/**
 * Each pair holds the value that is sent and the label on its chip, in the order shown. The last
 * chip spans both columns of the grid, which fits an odd number: with seven, six fill three rows
 * and Otro takes the fourth.
 */
const CHANNELS: [HeardFromChannel, string][] = [
  ['instagram', 'Instagram'],
  ['facebook', 'Facebook'],
  ['amigo', 'Amigo'],
  ['volante', 'Volante'],
  ['youtube', 'YouTube'],
  ['telegram', 'Telegram'],
  ['otro', 'Otro (especifique)'],
]

/**
 * A channel is chosen from the start, so heard_from needs no check for an empty value.
 */
const EMPTY: StoreInterestRequest = {
  email: '',
  store_concept: '',
  interested_services: '',
  heard_from: 'instagram',
  heard_from_other: '',
}

/**
 * Builds a new object and leaves the text in the fields as typed. An entry of spaces alone becomes
 * '', which objectionTo then treats as missing.
 */
const trimmed = (entries: StoreInterestRequest): StoreInterestRequest => ({
  email: entries.email.trim(),
  store_concept: entries.store_concept.trim(),
  interested_services: entries.interested_services.trim(),
  heard_from: entries.heard_from,
  heard_from_other: entries.heard_from_other.trim(),
})

/**
 * Gives the first objection alone, in the order of the fields, or null when the request may be
 * sent. It expects trimmed entries, because a single space would pass as an answer. The interested
 * services are optional and therefore not looked at.
 */
function objectionTo(request: StoreInterestRequest): string | null {
  // An empty email fails here as well, since it holds no @.
  if (!request.email.includes('@')) return 'Ingresa un correo válido'
  if (!request.store_concept) return 'Cuéntanos de qué es tu tienda o servicio'
  // The free text is demanded for 'otro' alone, but it is sent whichever channel is chosen.
  return request.heard_from === 'otro' && !request.heard_from_other
    ? 'Especifica cómo escuchaste de TarvoQOR'
    : null
}

/** For people who want a store of their own. A closed form keeps what was typed. */
export function StoreInterestForm({ isOpen, onClose }: DialogControl) {
  const emailField = useRef<HTMLInputElement>(null)
  const interest = useWrite({
    send: (request: StoreInterestRequest) => http.post('/api/public/store-interest', request),
    refreshes: { nothingBecause: 'only the platform’s staff read it' },
    success: '¡Gracias! Hemos recibido tu interés en una tienda.',
    failure: 'Error al enviar tu interés',
  })
  const form = useKeptForm({
    keptAs: 'store-interest',
    initial: EMPTY,
    dropsWork: true,
    async send(entries): Promise<boolean> {
      // An unmounted field gives undefined, which counts as a refusal just like an invalid
      // address.
      if (!emailField.current?.reportValidity()) return false
      const request = trimmed(entries)
      const objection = objectionTo(request)
      if (objection) toast.error(objection)
      // The objection is tested first, so that || skips the request when there is one.
      if (objection || !(await interest.run(request))) return false
      // Closing and emptying wait for the write to succeed, since an earlier reset would lose the
      // text on a failure.
      onClose()
      form.reset()
      return true
    },
  })
  const channel = form.values.heard_from

  return (
    <Dialog
      {...{ isOpen, onClose }}
      ignoresBackdrop
      title="¡QUIERO UNA TIENDA!!"
      note={
        <>
          <span className="block">En días estaremos listos!!</span>
          Diviértete mientras tanto
        </>
      }
    >
      <Form form={form}>
        <TextField
          ref={emailField}
          type="email"
          autoComplete="email"
          label="Correo de contacto *"
          placeholder="tucorreo@ejemplo.com"
          {...form.field('email')}
        />
        <TextArea
          rows={2}
          label="¿De qué es la tienda o servicio que ofrece? *"
          placeholder="Cuéntanos brevemente sobre tu tienda o servicio"
          {...form.field('store_concept')}
        />
        <TextArea
          rows={2}
          label="¿Qué servicios te interesan de TarvoQOR?"
          placeholder="Ej. rifas para clientes, integración con juegos, puntos de fidelidad..."
          {...form.field('interested_services')}
        />
        <fieldset className="grid grid-cols-2 gap-2">
          <legend className="mb-1.5 text-note font-medium text-soft">
            ¿Cómo escuchó de TarvoQOR?
          </legend>
          {CHANNELS.map(([value, label]) => (
            <Chip
              key={value}
              isChosen={value === channel}
              className="justify-center last:col-span-2"
              onClick={() => form.set({ heard_from: value })}
            >
              {label}
            </Chip>
          ))}
        </fieldset>
        {channel === 'otro' && (
          <TextField
            label='Si marcaste "Otro", especifica aquí'
            placeholder="¿Dónde nos viste?"
            {...form.field('heard_from_other')}
          />
        )}
        <DialogActions>
          <Button look="quiet" onClick={onClose}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>{form.isSending ? 'Enviando…' : 'Enviar'}</Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
