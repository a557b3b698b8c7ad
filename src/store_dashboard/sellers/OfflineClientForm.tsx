/*
 * Registers a field seller's client or edits one, in the same dialog; whether a `client` was
 * passed decides which. The form holds the values and hands over its changes, which are then
 * completed to a whole record with a normalized phone and sent. Creating and updating differ in
 * how they deal with a request whose outcome is in doubt: a new client is looked for in the list,
 * an update is made again. After a success the client lists are refreshed and the dialog closes.
 */
import { http } from '@/core/net/http'
import { normalizeVenezuelanPhone } from '@/core/phones'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { orFoundInPlace, orSentAgain } from '@/core/writes/orFoundInPlace'
import { rowNow } from '@/core/writes/storedNow'
import { readNow } from '@/core/writes/storedNow'
import { UNSAVED, useKeptForm } from '@/core/writes/useKeptForm'
import { A_VISIT_MS } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { OfflineClient, OfflineClientRequest } from '../sellerRecords'
import { clientPath, clientsOf, clientsPath, sellerQueries } from './queries'

/**
 * Counted after normalizing, so spaces or dashes that normalizing takes out don't help a number to
 * pass.
 */
const SHORTEST_PHONE = 10

/**
 * Turns missing and null fields into empty ones, since the inputs need definite values. It serves
 * both as the form's start and as the base of the record that is sent.
 */
const valuesOf = (client?: OfflineClient): OfflineClientRequest => ({
  phone: client?.phone ?? '',
  store_name: client?.store_name ?? '',
  contact_name: client?.contact_name ?? '',
  location: client?.location ?? {},
  notes: client?.notes ?? '',
  photo_url: client?.photo_url ?? '',
})

/**
 * Later values win: blanks first, then the stored client, then what was changed here. If only the
 * notes were changed, the phone and the shop name come from `today`. Without `today`, as for a new
 * client, the untouched fields are sent empty.
 */
function recordOf(changes: Partial<OfflineClientRequest>, today?: OfflineClient) {
  const values = { ...valuesOf(today), ...changes }
  return { ...values, phone: normalizeVenezuelanPhone(values.phone) }
}

export function OfflineClientForm({
  storeId,
  client,
  isOpen,
  onClose,
}: DialogControl & { storeId: WireId; client: OfflineClient | undefined }) {
  // A second attempt could register the same shop twice, so the lookup tells whether the first one
  // arrived. It searches by the normalized phone, as that is what was sent, and then compares the
  // shop's name, because one phone may bring up several clients.
  const create = (record: OfflineClientRequest) =>
    orFoundInPlace(http.post<unknown>(clientsPath(storeId), record), async () =>
      (await readNow(sellerQueries.clients(storeId, record.phone, 'active'))).find(
        ({ store_name }) => store_name === record.store_name,
      ),
    )
  // Takes only the changed fields, not the whole form; the record is completed at the moment of
  // sending.
  const saving = useWrite({
    send: (changes: Partial<OfflineClientRequest>) =>
      client
        ? orSentAgain(async () => {
            // The whole record is sent, so it is made from the stored one: others may have added a note.
            const today = await rowNow(sellerQueries.clients(storeId, '', 'all'), client)
            // The record is read inside the repeated function, so another attempt starts from the
            // client as stored by then.
            return http.put<unknown>(clientPath(storeId, client), recordOf(changes, today))
          })
        : create(recordOf(changes)),
    refreshes: [clientsOf(storeId)],
    success: client ? 'Cliente actualizado' : 'Cliente registrado',
    failure: 'Error al guardar',
    onSuccess: onClose,
  })
  // Kept while the link is copied from a map's app, but only for this visit: the next shop is elsewhere.
  const form = useKeptForm<OfflineClientRequest>({
    keptAs: `seller-client:${storeId}:${client?.id ?? 'new'}`,
    lastsMs: A_VISIT_MS,
    isOpen,
    initial: valuesOf(client),
    // The phone is checked first, and the name only once the phone passes, so one message shows at
    // a time. A name made of spaces counts as empty; `false` means that the field is fine.
    check: ({ phone, store_name }) =>
      normalizeVenezuelanPhone(phone).length < SHORTEST_PHONE
        ? { phone: 'Teléfono inválido' }
        : { store_name: !store_name.trim() && 'Nombre de tienda obligatorio' },
    send: (_, changes) => saving.run(changes),
  })
  // One input stands for both parts of the location: it shows the address or else the link, and
  // typing writes the same text to both.
  const { phone, location } = form.values
  const action = client ? 'Actualizar' : 'Guardar'

  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={client ? 'Editar Cliente' : 'Nuevo Cliente'}
      note={client && form.isRestored && UNSAVED}
      isBusy={form.isSending}
    >
      <Form form={form}>
        <TextField
          label="Teléfono *"
          type="tel"
          placeholder="0412-1234567"
          hint={phone && `Normalizado: ${normalizeVenezuelanPhone(phone)}`}
          {...form.field('phone')}
        />
        <TextField
          label="Nombre de la Tienda *"
          placeholder="La Bodega del Pueblo"
          {...form.field('store_name')}
        />
        <TextField
          label="Nombre del Contacto"
          placeholder="Carmen Rojas"
          {...form.field('contact_name')}
        />
        <TextField
          label="Ubicación (Maps URL o coords)"
          placeholder="https://maps.google.com/?q=10.48,-66.90"
          value={location.address || location.maps_url || ''}
          onChange={(text) =>
            form.set({ location: { ...location, address: text, maps_url: text } })
          }
        />
        <TextArea
          label="Notas"
          rows={3}
          placeholder="Horario, preferencias, etc."
          {...form.field('notes')}
        />
        <DialogActions>
          <Button look="quiet" disabled={form.isSending} onClick={() => form.leave(onClose)}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>{form.isSending ? 'Guardando…' : action}</Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
