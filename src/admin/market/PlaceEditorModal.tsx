/*
 * Supplies the fields, texts and labels for editing a place, while the shared group editor handles
 * keeping, checking and saving. The slug isn't bound like the other fields: its value is null
 * while it follows the name, so the input shows the slug worked out from both. Typing there stores
 * a cleaned text, and from then on a change of name leaves it alone. The two date fields appear
 * for the types that have dates, and a past end raises a doubt, separately from the errors that
 * checkPlace returns.
 */
import { hasPassed } from '@/core/dates/typedYear'
import { formatDateTime } from '@/core/format'
import { Section } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { FacePictures } from '../shared/Pictures'
import { slugHint, slugify } from '../shared/slugify'
import { labelIn } from '../shared/useStoredForm'
import { type EditedGroup, GroupEditor } from './GroupEditor'
import {
  checkPlace,
  hasDates,
  payloadOf,
  type PlaceValues,
  shownSlugOf,
  valuesOf,
} from './placeValues'

/**
 * The choice made here also decides which fields are drawn: fair and event bring the start and end
 * dates, mall and global hide them. A kind added to this list needs a decision in hasDates as
 * well.
 */
const KINDS: { value: PlaceValues['place_type']; label: string }[] = [
  { value: 'mall', label: 'Centro comercial' },
  { value: 'fair', label: 'Feria' },
  { value: 'event', label: 'Evento' },
  { value: 'global', label: 'Global' },
]

/**
 * Typed by the form values, so a status that the place type doesn't know fails to compile. Typing
 * alone doesn't reveal a status that is missing from the list.
 */
const STATES: { value: PlaceValues['status']; label: string }[] = [
  { value: 'active', label: 'Activo' },
  { value: 'inactive', label: 'Inactivo' },
  { value: 'archived', label: 'Archivado' },
]

/**
 * Turns raw values into words for the fields whose stored form isn't what the user sees: a kind
 * such as mall becomes "Centro comercial", and a status becomes its label. It is built once for
 * the module, as it depends on no particular place.
 */
const SAYS = {
  place_type: labelIn(KINDS),
  status: labelIn(STATES),
  // The arrow hands over the time alone, so any further argument from the caller can't reach the
  // formatter.
  start: (time: string) => formatDateTime(time),
  end: (time: string) => formatDateTime(time),
}

/** Edits a place of the market, with its pictures as visitors see them. */
export const PlaceEditorModal = (edited: EditedGroup<'places'>) => (
  <GroupEditor
    {...edited}
    kind="places"
    texts={{
      title: edited.item ? 'Editar lugar' : 'Nuevo lugar',
      success: edited.item ? 'Lugar actualizado' : 'Lugar creado',
      failure: 'Error guardando lugar',
      what: 'El lugar nuevo',
    }}
    width="full"
    check={checkPlace}
    says={SAYS}
    {...{ valuesOf, payloadOf }}
    className="grid items-start gap-6 md:grid-cols-2 md:gap-8"
  >
    {(form) => (
      <>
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
              error={form.errorOf('slug')}
              hint={slugHint(edited.item?.slug, shownSlugOf(form.values))}
              value={shownSlugOf(form.values)}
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
          {hasDates(form.values) && (
            <div className="grid gap-3 sm:grid-cols-2">
              <TextField label="Comienza" type="datetime-local" {...form.field('start')} />
              <TextField
                label="Finaliza"
                type="datetime-local"
                doubt={hasPassed(form.values.end) && 'Esta fecha ya pasó.'}
                {...form.field('end')}
              />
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
      </>
    )}
  </GroupEditor>
)
