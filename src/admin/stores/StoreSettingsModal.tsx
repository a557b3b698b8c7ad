/*
 * Edits a stored store: its pictures, texts, terms, places and subscription. The row from the
 * console's list becomes form values, and `saveOf` turns them into three parts: settings,
 * franchise link and place changes. `save` first refuses if the stored row has changed, then sends
 * the settings, then the hierarchy, and can read both back to tell whether they arrived. The form
 * and the save share the key `store:` plus the id, so the work on one store stays apart from that
 * on another.
 */
import { useQuery } from '@tanstack/react-query'
import { formatDate } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/storedNow'
import { UNSAVED } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import type { Store } from '@/store/records'
import { Notice } from '@/ui/Badge'
import { Section } from '@/ui/Card'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { consoleLists } from '../queries'
import { FacePictures } from '../shared/Pictures'
import { SaveActions } from '../shared/SaveActions'
import { useAction } from '../shared/useAction'
import { labelIn, useStoredForm } from '../shared/useStoredForm'
import { useStoredRow } from '../shared/useStoredRow'
import { storePlacesQuery } from './queries'
import {
  choiceTexts,
  ContactFields,
  CurrencyBoxes,
  FranchiseField,
  KindField,
  PlaceBoxes,
  StateButton,
  TermsFields,
} from './storeFields'
import {
  checkStoredStore,
  type Face,
  isSaved,
  saveOf,
  type StoreSave,
  valuesOf,
} from './storeValues'
import { SUBSCRIPTION_STATES, SubscriptionFields } from './SubscriptionFields'
import { syncStoreHierarchy } from './syncStoreHierarchy'

const LEVEL_HINT =
  'El nivel controla acceso a billetera y juegos para usuarios con esta tienda como principal.'

/** Fields that a save leaves out if they are empty, so that the stored text stays. */
const KEPT_IF_EMPTY = [
  'name',
  'description',
  'contact_phone',
  'contact_email',
  'website_url',
  'city',
  'address',
  'hours',
] as const

/** The platform's settings of a store: what customers see, and its terms. */
export function StoreSettingsModal({ store, ...control }: DialogControl & { store: Store }) {
  const { isMavo } = useAuth()
  const { data: franchises } = useQuery(consoleLists.franchises)
  // Read apart from the store's row, since the places aren't in it. `PlaceBoxes` takes the whole
  // read, not just its data, so that it can tell loading from failure.
  const links = useQuery(storePlacesQuery(store.id))
  // The default parameter makes the `store` prop stand in when the callback gets no row, so there
  // are values to show in that case too.
  const inList = useStoredRow(consoleLists.stores, store, (row = store) => valuesOf(row))
  const save = useAction<StoreSave, unknown, Face>({
    on: `store:${store.id}`,
    does: 'save',
    // Runs ahead of the requests. If `refuseIfChanged` rejects, the pictures aren't collected and
    // the function rejects as well. The addresses returned here are those from before the save,
    // which `find` needs later: an uploaded picture is stored under an address that the sender
    // can't know, so a new one shows only as a difference from the old.
    before: async () => {
      await form.refuseIfChanged()
      return { logo_url: store.logo_url, cover_url: store.cover_url }
    },
    // Two requests in a fixed order, not one atomic write. If the settings fail, the hierarchy
    // isn't touched; if the hierarchy fails, the settings are stored already. This is why `find`
    // looks at both before it calls the save done.
    send: async ({ settings, link, places }) => {
      await http.patch(apiPath`/api/store/${store.id}/settings`, settings)
      await syncStoreHierarchy(store.id, link, places)
    },
    refreshes: [consoleLists.stores.queryKey, storePlacesQuery(store.id).queryKey],
    // Answers whether the sent data is stored now. It needs fresh reads of the list and of the
    // places, and takes them side by side as neither depends on the other.
    find: async (sent, before) => {
      const [stores, places] = await Promise.all([
        readNow(consoleLists.stores),
        readNow(storePlacesQuery(store.id)),
      ])
      const now = stores.find(({ id }) => sameId(id, store.id))
      // A store that is no longer in the list counts as not saved.
      return now !== undefined && isSaved(sent, now, places, before)
    },
    success: 'Configuración de tienda actualizada',
    failure: 'Error al actualizar tienda',
    onSuccess: control.onClose,
  })
  const form = useStoredForm({
    ...inList,
    keptAs: `store:${store.id}`,
    lastsMs: AN_HOUR_MS,
    isOpen: control.isOpen,
    says: {
      ...choiceTexts,
      // Shows the franchise's name for its id. While the list of franchises is unread, or if the
      // id isn't in it, the id itself is shown.
      franchise: (id) => franchises?.find((one) => sameId(one.id, id))?.name ?? id,
      subscription_status: labelIn(SUBSCRIPTION_STATES),
      due_date: (day) => formatDate(day),
    },
    check: checkStoredStore,
    // With no currency ticked, nothing is sent and a message says why. `isMavo()` is asked at this
    // moment and decides whether the payload carries the subscription; it is the same question
    // that makes those fields editable below, so the two must stay in step.
    send: (values) => {
      if (values.currencies.length > 0) return save.run(saveOf(values, isMavo()))
      toast.error('Selecciona al menos una moneda permitida')
      return false
    },
  })
  const { values, set } = form

  // The warnings depend on `form.changes`, so an untouched field raises none, even if its stored
  // text is empty. A changed field that holds just spaces counts as emptied: "  " is trimmed to ""
  // and the warning appears. `CurrencyBoxes` gets no names here, so it shows the codes in
  // capitals, such as "USDT".
  return (
    <Dialog
      {...control}
      width="sheet"
      title="Configuración de tienda"
      note={
        form.isRestored
          ? UNSAVED
          : 'Ajusta el nivel, la comisión de plataforma y las monedas permitidas para esta tienda.'
      }
    >
      <Form
        form={form}
        isClosed={save.isClosed}
        className="grid items-start gap-6 md:grid-cols-2 md:gap-8"
      >
        <div className="grid min-w-0 gap-4">
          <FacePictures
            cover={form.field('cover_url')}
            coverName="banner"
            logo={form.field('logo_url')}
          >
            <p className="truncate font-bold">{store.name}</p>
            <p className="truncate text-note text-soft">@{store.slug}</p>
          </FacePictures>
          <div className="grid gap-3 sm:grid-cols-[minmax(0,1fr)_10rem]">
            <TextField label="Nombre" placeholder="Nombre de la tienda" {...form.field('name')} />
            <KindField form={form} />
          </div>
          <TextArea
            label="Descripción"
            rows={2}
            placeholder="Descripción de la tienda"
            {...form.field('description')}
          />
          <Section title="Contacto y ubicación">
            <ContactFields form={form} />
            {KEPT_IF_EMPTY.some((name) => form.changes[name]?.trim() === '') && (
              <Notice tone="warning">
                Un texto vacío no borra el anterior, que sigue a la vista. Escribe otro en su lugar.
              </Notice>
            )}
            {'address' in form.changes && store.location?.maps_url && (
              <Notice tone="warning">
                Si la tienda se muda, su dueño pega el nuevo link de Google Maps en «Configuración»:
                con el de antes, clientes y transportistas van a la dirección anterior.
              </Notice>
            )}
          </Section>
          <StateButton
            label="Ocultar tienda"
            note={
              values.is_hidden
                ? 'La tienda no aparece en listados públicos'
                : 'La tienda es visible públicamente'
            }
            state={values.is_hidden ? '🙈 Oculta' : '👁️ Visible'}
            isOn={values.is_hidden}
            onToggle={() => set({ is_hidden: !values.is_hidden })}
          />
        </div>
        <div className="grid min-w-0 gap-5">
          <Section title="Configuración administrativa">
            <TermsFields form={form} hint={LEVEL_HINT} />
            <CurrencyBoxes form={form} names={{}} />
          </Section>
          <Section title="Jerarquía de Market">
            <div className="grid items-end gap-3 sm:grid-cols-[11.5rem_minmax(0,1fr)]">
              <FranchiseField form={form} />
              <StateButton
                label="Mostrar en Global"
                note={
                  values.is_global_listing
                    ? 'La tienda aparece en la pestaña Global'
                    : 'Solo aparece dentro de sus lugares'
                }
                state={values.is_global_listing ? 'Global' : 'No Global'}
                isOn={values.is_global_listing}
                onToggle={() => set({ is_global_listing: !values.is_global_listing })}
              />
            </div>
            <PlaceBoxes form={form} links={links} />
          </Section>
          <SubscriptionFields form={form} isEditable={isMavo()} />
        </div>
      </Form>
      <SaveActions
        of={save}
        form={form}
        what={`Los cambios de ${store.name}`}
        onCancel={control.onClose}
      >
        Guardar cambios
      </SaveActions>
    </Dialog>
  )
}
