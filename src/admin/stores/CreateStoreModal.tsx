/*
 * Takes the values of a new store in a dialog and posts them to the server. The kept form holds
 * what is typed; on submit its `send` turns the values into a payload, tests that payload and
 * passes it to `create`, which makes the request. A successful request refreshes the console's
 * list of stores and closes the dialog. The fields shared with the settings of a stored store come
 * from `storeFields`, while the slug and the currency setting are drawn here.
 */
import { http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { byNewRow } from '@/core/writes/byNewRow'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/storedNow'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { A_VISIT_MS } from '@/core/writes/useKeptWork'
import type { Store } from '@/store/records'
import { Section } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { consoleLists } from '../queries'
import { SaveActions } from '../shared/SaveActions'
import { slugify } from '../shared/slugify'
import { useAction } from '../shared/useAction'
import type { StoreCreatePayload } from '../storeRecords'
import {
  ContactFields,
  CurrencyBoxes,
  FranchiseField,
  KindField,
  PlaceBoxes,
  TermsFields,
} from './storeFields'
import { checkStore, NEW_STORE, newStoreOf, slugOf } from './storeValues'

/**
 * Options of `currency_config`, a field apart from the boxes of allowed currencies, which have a
 * value of their own in the form.
 */
const CURRENCY_CHOICES = [
  { value: 'coins', label: 'Solo Coins' },
  { value: 'fires', label: 'Solo Fires' },
  { value: 'both', label: 'Coins y Fires' },
] as const

/**
 * Names by currency code for `CurrencyBoxes`, which shows a code without a name in capitals:
 * `usdt` appears here as "USD", and would appear as "USDT" without its entry.
 */
const CURRENCY_NAMES = { coins: 'Coins', fires: 'Fires', usdt: 'USD', ves: 'VES' }

/** Creates a store. Its staff are assigned afterwards. */
export function CreateStoreModal({ isOpen, onClose }: DialogControl) {
  const create = useAction({
    on: 'new-store',
    does: 'create',
    send: (store: StoreCreatePayload) => http.post<Store>('/api/store/create', store),
    refreshes: [consoleLists.stores.queryKey],
    ...byNewRow<StoreCreatePayload, Store>({
      read: () => readNow(consoleLists.stores),
      // A row of the list matches the request by its slug, compared exactly, so the payload must
      // carry the slug just as the list will show it.
      fits: ({ slug }, sent) => slug === sent.slug,
    }),
    success: 'Tienda creada correctamente',
    failure: 'Error al crear tienda',
    onSuccess: onClose,
  })
  const form = useKeptForm({
    keptAs: 'new-store',
    // Kept only for a short time, as the next caller has other data.
    lastsMs: A_VISIT_MS,
    isOpen,
    initial: NEW_STORE,
    check: checkStore,
    dropsWork: true,
    // Tests the payload rather than the typed values, so what is judged is what would be sent. The
    // name and slug come first: with an empty name and no currency ticked, the message is about
    // name and slug, and the one on currencies appears once both are filled.
    send: (values) => {
      const store = newStoreOf(values)
      if (store.name && store.slug && store.allowed_currencies.length > 0) return create.run(store)
      toast.error(
        store.name && store.slug
          ? 'Selecciona al menos una moneda permitida'
          : 'Nombre y slug son obligatorios',
      )
      return false
    },
  })

  // The slug field is wired by hand: it shows `slugOf(form.values)`, and typed text passes through
  // `slugify` before it is set, so the form receives the finished slug and not the raw keystrokes.
  return (
    <Dialog
      {...{ isOpen, onClose }}
      width="full"
      title="Crear tienda"
      note="Define una tienda para poder asignar roles de personal."
    >
      <Form
        form={form}
        isClosed={create.isClosed}
        className="grid items-start gap-6 md:grid-cols-2 md:gap-8"
      >
        <div className="grid min-w-0 gap-4">
          <div className="grid gap-3 sm:grid-cols-2">
            <TextField label="Nombre" placeholder="Ej: Tienda Central" {...form.field('name')} />
            <TextField
              label="Slug"
              placeholder="tienda-central"
              value={slugOf(form.values)}
              onChange={(slug) => form.set({ slug: slugify(slug) })}
            />
          </div>
          <TextArea
            label="Descripción"
            rows={2}
            placeholder="Descripción breve de la tienda"
            {...form.field('description')}
          />
          <div className="grid gap-3 sm:grid-cols-2">
            <SelectField
              label="Configuración de moneda"
              options={CURRENCY_CHOICES}
              {...form.field('currency_config')}
            />
            <KindField form={form} />
          </div>
          <TermsFields form={form} />
          <CurrencyBoxes form={form} names={CURRENCY_NAMES} />
        </div>
        <div className="grid min-w-0 gap-5">
          <Section title="Jerarquía de Market">
            <FranchiseField form={form} />
            <PlaceBoxes form={form} />
          </Section>
          <Section title="Contacto y ubicación">
            <ContactFields form={form} />
          </Section>
        </div>
      </Form>
      <SaveActions
        of={create}
        form={form}
        what="La tienda nueva"
        busy="Creando…"
        onCancel={onClose}
      >
        Crear tienda
      </SaveActions>
    </Dialog>
  )
}
