/*
 * Supplies what the shared group editor needs for a franchise: texts, fields, and the two
 * conversions between a stored row and the form. valuesOf fills the form from the row, and
 * payloadOf turns the values back into a request. The editor also runs both over stored rows to
 * find out whether a save arrived, so they must stay consistent with each other.
 */
import type { Franchise } from '@/market/records'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import type { FranchisePayload } from '../marketRecords'
import { slugHint } from '../shared/slugify'
import { labelIn } from '../shared/useStoredForm'
import { type EditedGroup, GroupEditor } from './GroupEditor'

/**
 * The type of the form is derived from this object, so a new field starts here and then needs a
 * line in valuesOf and in payloadOf.
 */
const FRANCHISE_FORM_DEFAULTS = {
  slug: '',
  name: '',
  description: '',
  logo_url: '',
  cover_url: '',
  website_url: '',
  contact_email: '',
  contact_phone: '',
  status: 'active' as NonNullable<Franchise['status']>,
}
type FranchiseValues = typeof FRANCHISE_FORM_DEFAULTS

/**
 * Serves both as the options of the select and as the source of the labels given to the editor.
 */
const STATES: { value: FranchiseValues['status']; label: string }[] = [
  { value: 'active', label: 'Activa' },
  { value: 'inactive', label: 'Inactiva' },
  { value: 'archived', label: 'Archivada' },
]

/**
 * Inputs need strings, so null and undefined become empty texts. The status uses a looser test
 * than the other fields: an empty one also turns into active, since the select has no blank
 * option.
 */
const valuesOf = (franchise: Franchise | undefined): FranchiseValues => ({
  slug: franchise?.slug ?? '',
  name: franchise?.name ?? '',
  description: franchise?.description ?? '',
  logo_url: franchise?.logo_url ?? '',
  cover_url: franchise?.cover_url ?? '',
  website_url: franchise?.website_url ?? '',
  contact_email: franchise?.contact_email ?? '',
  contact_phone: franchise?.contact_phone ?? '',
  status: franchise?.status || 'active',
})

/**
 * A text of spaces counts as empty and is sent as null, which clears the stored value.
 */
const orNull = (text: string) => text.trim() || null

/**
 * The stored row is needed besides the values, to tell a name that was cleared from one that was
 * missing all along. If the row has no name and the field is empty, the name is left out; if the
 * row had "Acme" and the field was emptied, an empty text is sent.
 */
function payloadOf(values: FranchiseValues, item: Franchise | undefined): FranchisePayload {
  /** A text that was neither stored nor typed isn't sent. */
  const typed = (name: 'slug' | 'name') =>
    item && !item[name] && !values[name] ? undefined : values[name].trim()
  // Slug and name aren't turned into null, as the payload type allows them to be a text or absent
  // but not null.
  return {
    slug: typed('slug'),
    name: typed('name'),
    description: orNull(values.description),
    logo_url: orNull(values.logo_url),
    cover_url: orNull(values.cover_url),
    website_url: orNull(values.website_url),
    contact_email: orNull(values.contact_email),
    contact_phone: orNull(values.contact_phone),
    status: values.status,
  }
}

/** A brand whose branches the market shows together. */
export const FranchiseEditorModal = (edited: EditedGroup<'franchises'>) => (
  <GroupEditor
    {...edited}
    kind="franchises"
    texts={{
      title: edited.item ? 'Editar franquicia' : 'Nueva franquicia',
      success: edited.item ? 'Franquicia actualizada' : 'Franquicia creada',
      failure: 'Error guardando franquicia',
      what: 'La franquicia nueva',
    }}
    width="wide"
    says={{ status: labelIn(STATES) }}
    {...{ valuesOf, payloadOf }}
    className="grid items-start gap-4 sm:grid-cols-2"
  >
    {(form) => (
      <>
        <TextField label="Nombre de la franquicia" {...form.field('name')} />
        <TextField
          label="Slug"
          placeholder="slug"
          hint={slugHint(edited.item?.slug, form.values.slug)}
          {...form.field('slug')}
        />
        <TextArea
          label="Descripción"
          placeholder="Descripción de la marca/empresa padre"
          className="sm:col-span-2"
          {...form.field('description')}
        />
        <TextField label="URL logo" inputMode="url" {...form.field('logo_url')} />
        <TextField label="URL cover" inputMode="url" {...form.field('cover_url')} />
        <TextField label="Email" type="email" {...form.field('contact_email')} />
        <TextField label="Teléfono" type="tel" {...form.field('contact_phone')} />
        <TextField label="Sitio web" inputMode="url" {...form.field('website_url')} />
        <SelectField label="Estado" options={STATES} {...form.field('status')} />
      </>
    )}
  </GroupEditor>
)
