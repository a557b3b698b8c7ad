/*
 * Converts a stored place into the texts of the form and back into a payload, and checks what was
 * typed. Everything here is a plain function without state, so the editor can also run it over
 * stored rows to compare them with what was sent. A change to one direction usually needs the same
 * change in the other.
 */
import { withCentury } from '@/core/dates/dayRange'
import type { FormErrors } from '@/core/writes/useForm'
import type { Place, PlaceKind } from '@/market/records'
import { hasFraction, wholeNumber } from '@/ui/fields/typedNumber'
import type { PlacePayload } from '../marketRecords'
import { slugify } from '../shared/slugify'

export interface PlaceValues {
  /** Null while the slug follows the name. */
  slug: string | null
  name: string
  place_type: PlaceKind
  status: NonNullable<Place['status']>
  /**
   * Kept as typed, with its separators, until payloadOf reads the number.
   */
  capacity: string
  description: string
  logo_url: string
  cover_url: string
  contact_phone: string
  contact_email: string
  website_url: string
  map_url: string
  city: string
  address: string
  start: string
  end: string
}

export const PLACE_FORM_DEFAULTS: PlaceValues = {
  slug: null,
  name: '',
  place_type: 'mall',
  status: 'active',
  capacity: '',
  description: '',
  logo_url: '',
  cover_url: '',
  contact_phone: '',
  contact_email: '',
  website_url: '',
  map_url: '',
  city: '',
  address: '',
  start: '',
  end: '',
}

/** The time of an event, by the clock of its place. Such a time has no zone, and stays as it is. */
function clockTimeOf(moment: string | null | undefined): string {
  // Leaves the field empty for text that is no date, and keeps toISOString below from throwing on
  // it.
  if (!moment || Number.isNaN(Date.parse(moment))) return ''
  const hasZone = /(Z|[+-]\d\d:?\d\d)$/i.test(moment)
  // Sixteen characters reach up to the minutes, the form that a datetime-local input takes:
  // 2027-01-02T18:00:00 loses its seconds.
  return (hasZone ? new Date(moment).toISOString() : moment).slice(0, 16)
}

/**
 * An empty stored slug becomes null, so it follows the name. A capacity of 0 becomes the text 0
 * and isn't mistaken for a missing one.
 */
const storedValuesOf = (place: Place): PlaceValues => ({
  slug: place.slug || null,
  name: place.name ?? '',
  place_type: place.place_type || 'mall',
  status: place.status || 'active',
  capacity: String(place.capacity ?? ''),
  description: place.description ?? '',
  logo_url: place.logo_url ?? '',
  cover_url: place.cover_url ?? '',
  contact_phone: place.contact_phone ?? '',
  contact_email: place.contact_email ?? '',
  website_url: place.website_url ?? '',
  map_url: place.map_url ?? '',
  city: place.location?.city ?? '',
  address: place.location?.address ?? '',
  start: clockTimeOf(place.event_start_date),
  end: clockTimeOf(place.event_end_date),
})

/**
 * A new place gets the shared defaults object itself, so callers must copy it rather than change
 * it.
 */
export const valuesOf = (place: Place | undefined): PlaceValues =>
  place ? storedValuesOf(place) : PLACE_FORM_DEFAULTS

export const hasDates = ({ place_type }: PlaceValues) =>
  place_type === 'fair' || place_type === 'event'

export const checkPlace = (place: PlaceValues): FormErrors<PlaceValues> => {
  const { capacity } = place
  // The century is completed first, as the times are compared as text: that gives the order in
  // time only if the years have equal length.
  const [start, end] = [place.start, place.end].map(withCentury)
  // An empty capacity passes, as it means none. Letters and a minus sign fail the pattern, and
  // 12,5 fails as a fraction.
  const isWhole = /^[\d.,]*$/.test(capacity.trim()) && !hasFraction(capacity)
  return {
    capacity: !isWhole && 'Escribe un número entero',
    end: hasDates(place) && start && end && end < start && 'Termina antes de comenzar',
  }
}

/**
 * Only null falls back on the name. An emptied slug stays empty on screen; otherwise the field
 * would fill itself again while the user clears it.
 */
export const shownSlugOf = ({ slug, name }: PlaceValues) => slug ?? slugify(name)

const orNull = (text: string) => text.trim() || null

/**
 * The slug falls back on the name here even when it was emptied. The capacity is tested as text,
 * so 0 is sent as a number and a blank as null.
 */
export const payloadOf = (values: PlaceValues): PlacePayload => ({
  slug: slugify(values.slug) || slugify(values.name),
  name: values.name.trim(),
  place_type: values.place_type,
  status: values.status,
  capacity: values.capacity.trim() ? wholeNumber(values.capacity) : null,
  description: orNull(values.description),
  logo_url: orNull(values.logo_url),
  cover_url: orNull(values.cover_url),
  contact_phone: orNull(values.contact_phone),
  contact_email: orNull(values.contact_email),
  website_url: orNull(values.website_url),
  map_url: orNull(values.map_url),
  location: { city: orNull(values.city), address: orNull(values.address) },
  event_start_date: orNull(withCentury(values.start)),
  event_end_date: orNull(withCentury(values.end)),
})
