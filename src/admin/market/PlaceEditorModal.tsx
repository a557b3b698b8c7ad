import { apiPath, http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useForm } from '@/core/writes/useForm'
import type { Place } from '@/market/records'
import { Section } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Dialog } from '@/ui/overlays/Dialog'
import type { PlacePayload } from '../marketRecords'
import { consoleLists } from '../queries'
import { isStored } from '../shared/isStored'
import { FacePictures } from '../shared/Pictures'
import { SaveActions } from '../shared/SaveActions'
import { slugify } from '../shared/slugify'
import { useAction } from '../shared/useAction'
import { useStoredRow } from '../shared/useStoredRow'
import {
  checkPlace,
  payloadOf,
  PLACE_FORM_DEFAULTS,
  type PlaceValues,
  shownSlugOf,
  valuesOf,
} from './placeValues'
import { PLACES, placesQuery } from './queries'

const KINDS: { value: PlaceValues['place_type']; label: string }[] = [
  { value: 'mall', label: 'Centro comercial' },
  { value: 'fair', label: 'Feria' },
  { value: 'event', label: 'Evento' },
  { value: 'global', label: 'Global' },
]

const STATES: { value: PlaceValues['status']; label: string }[] = [
  { value: 'active', label: 'Activo' },
  { value: 'inactive', label: 'Inactivo' },
  { value: 'archived', label: 'Archivado' },
]

/** A place of the market as its visitors will see it, new or stored. */
export function PlaceEditorModal({
  item,
  list,
  ...control
}: DialogControl & {
  item?: Place
  /** Where it was chosen. */
  list: ReturnType<typeof placesQuery>
}) {
  const stored = useStoredRow(list, item, (row) => (row ? valuesOf(row) : PLACE_FORM_DEFAULTS))
  const save = useAction({
    on: `place:${item?.id ?? 'new'}`,
    does: 'save',
    before: async () => {
      await stored.refuseIfChanged()
      return { logo_url: item?.logo_url, cover_url: item?.cover_url }
    },
    send: (place: PlacePayload) =>
      item
        ? http.put(apiPath`/api/admin/places/${item.id}`, place)
        : http.post('/api/admin/places', place),
    refreshes: [PLACES, consoleLists.places.queryKey],
    find: async (sent, before) =>
      (await readNow(placesQuery(sent.slug))).some(
        (place) =>
          (item ? sameId(place.id, item.id) : place.slug === sent.slug) &&
          isStored(sent, payloadOf(valuesOf(place)), before),
      ),
    success: item ? 'Lugar actualizado' : 'Lugar creado',
    failure: 'Error guardando lugar',
    onSuccess: control.onClose,
  })
  const form = useForm({
    initial: stored.values,
    check: checkPlace,
    dropsWork: true,
    send: (values) => save.run(payloadOf(values)),
  })
  const { values } = form
  const hasDates = values.place_type === 'fair' || values.place_type === 'event'

  return (
    <Dialog {...control} width="full" title={item ? 'Editar lugar' : 'Nuevo lugar'}>
      <Form form={form} className="grid items-start gap-6 md:grid-cols-2 md:gap-8">
        <div className="grid min-w-0 gap-4">
          <FacePictures
            cover={form.field('cover_url')}
            coverName="cover"
            logo={form.field('logo_url')}
          />
          <div className="grid gap-3 sm:grid-cols-2">
            <TextField label="Nombre del lugar" {...form.field('name')} />
            <TextField
              label="Slug"
              placeholder="slug"
              value={shownSlugOf(values)}
              onChange={(slug) => form.set({ slug: slugify(slug) })}
            />
          </div>
          <TextArea
            label="Descripción"
            placeholder="Descripción premium del lugar"
            {...form.field('description')}
          />
          <div className="grid gap-3 sm:grid-cols-[minmax(0,1fr)_8.5rem_5.5rem]">
            <SelectField label="Tipo" options={KINDS} {...form.field('place_type')} />
            <SelectField label="Estado" options={STATES} {...form.field('status')} />
            <TextField label="Aforo" inputMode="numeric" {...form.field('capacity')} />
          </div>
          {hasDates && (
            <div className="grid gap-3 sm:grid-cols-2">
              <TextField label="Comienza" type="datetime-local" {...form.field('start')} />
              <TextField label="Finaliza" type="datetime-local" {...form.field('end')} />
            </div>
          )}
        </div>
        <Section title="Contacto y ubicación">
          <div className="grid gap-3 sm:grid-cols-2">
            <TextField label="Teléfono" type="tel" {...form.field('contact_phone')} />
            <TextField label="Email" type="email" {...form.field('contact_email')} />
          </div>
          <TextField label="Sitio web" inputMode="url" {...form.field('website_url')} />
          <TextField
            label="Link de dirección (Google Maps)"
            inputMode="url"
            {...form.field('map_url')}
          />
          <div className="grid gap-3 sm:grid-cols-2">
            <TextField label="Ciudad" {...form.field('city')} />
            <TextField label="Dirección" {...form.field('address')} />
          </div>
        </Section>
      </Form>
      <SaveActions
        of={save}
        form={form}
        what={item ? `Los cambios de ${item.name}` : 'El lugar nuevo'}
        onCancel={control.onClose}
      >
        Guardar
      </SaveActions>
    </Dialog>
  )
}
