/*
 * Turns a stored store into the text that a form edits, and that text back into what the calls
 * send. For an existing store the path is valuesOf, checkStoredStore, saveOf; a new one starts
 * from NEW_STORE and ends in newStoreOf. isSaved closes the circle: it sends a store through
 * valuesOf and saveOf again and compares the result with an earlier save. A field must therefore
 * come out of both functions in the same form, or a finished save will look unfinished. Places are
 * kept apart as changes, because the form values don't know which places are linked.
 */
import { withCentury } from '@/core/dates/dayRange'
import { toNumber } from '@/core/numbers'
import { type WireId, type WireNumber, hasId, sameId } from '@/core/wire'
import type { FormErrors } from '@/core/writes/useForm'
import type { Store, StoreKind } from '@/store/records'
import { isStored } from '../shared/isStored'
import { slugify } from '../shared/slugify'
import type {
  StoreAdminSettings,
  StoreCreatePayload,
  StoreFranchiseLink,
  StoreSubscription,
  Whereabouts,
} from '../storeRecords'

/**
 * The order counts: newStoreOf filters this list, so a new store's currencies are sent in this
 * order whatever the order of ticking.
 */
export const CURRENCIES = ['coins', 'fires', 'usdt', 'ves'] as const

/** The places ticked and unticked. Only changes are kept, as the store's places may be read later. */
export interface PlaceChanges {
  added: readonly WireId[]
  removed: readonly WireId[]
}

/**
 * Serves both ways round: ids that are still to be added, or what is left of a list after one id
 * is taken out.
 */
export const without = (ids: readonly WireId[], others: readonly WireId[]) =>
  ids.filter((id) => !hasId(others, id))

/**
 * An added place counts at once; a linked one counts unless it was removed. With linked [1, 2],
 * added [3] and removed [2], places 1 and 3 stand in and 2 doesn't.
 */
export const standsIn = (place: WireId, linked: readonly WireId[], changes: PlaceChanges) =>
  hasId(changes.added, place) || (hasId(linked, place) && !hasId(changes.removed, place))

/**
 * Moves the id from one list to the other, so that a place isn't both added and removed. Unticking
 * linked place 2 gives removed [2]; ticking it again gives added [2] and removed []. The added
 * list can thus name a place that is linked already, which syncStoreHierarchy skips.
 */
export const withPlace = ({ added, removed }: PlaceChanges, place: WireId, isOn: boolean) =>
  isOn
    ? { added: [...added, place], removed: without(removed, [place]) }
    : { added: without(added, [place]), removed: [...removed, place] }

/** The fields that new and stored stores share. */
export interface StoreValues {
  name: string
  description: string
  store_type: StoreKind
  /**
   * Numbers are kept as typed text, so that an empty or wrong entry can stand until checkStore
   * judges it. sharedOf makes them numbers.
   */
  commission: string
  currencies: readonly string[]
  level: string
  /** "" for no franchise. */
  franchise: string
  places: PlaceChanges
  contact_phone: string
  contact_email: string
  website_url: string
  city: string
  address: string
  hours: string
}

export interface NewStoreValues extends StoreValues {
  /** Null while the slug follows the name. */
  slug: string | null
  currency_config: StoreCreatePayload['currency_config']
}

export interface StoredStoreValues extends StoreValues {
  logo_url: string
  cover_url: string
  is_hidden: boolean
  is_global_listing: boolean
  subscription_status: string
  /**
   * valuesOf fills this with a day as YYYY-MM-DD, or "" if there is no readable date.
   */
  due_date: string
  grace_days: string
  notify_days: string
}

export const NEW_STORE: NewStoreValues = {
  name: '',
  slug: null,
  description: '',
  currency_config: 'coins',
  store_type: 'papeleria',
  commission: '0',
  currencies: CURRENCIES,
  level: '3',
  franchise: '',
  places: { added: [], removed: [] },
  contact_phone: '',
  contact_email: '',
  website_url: '',
  city: '',
  address: '',
  hours: '',
}

/** A store's allowed currencies; an empty list if none are stored, or they are unreadable. */
export function storedCurrencies({ allowed_currencies: stored }: Store): string[] {
  // The list may come as an array or as JSON text. It is unknown here because parsed text can hold
  // any shape.
  let list: unknown = stored
  if (typeof stored === 'string') {
    try {
      list = JSON.parse(stored)
    } catch {
      return []
    }
  }
  // A parsed null, number or object gives an empty list, and entries that aren't text are dropped:
  // '["coins", 5]' gives ['coins'].
  return Array.isArray(list) ? list.filter((one): one is string => typeof one === 'string') : []
}

/**
 * Gives the known currencies in lower case, without duplicates and in their stored order: ['USDT',
 * 'usdt', 'eur'] becomes ['usdt']. If no known code is left, the whole CURRENCIES list stands in,
 * so the form doesn't start with nothing ticked.
 */
function currenciesOf(store: Store): readonly string[] {
  const known = storedCurrencies(store)
    .map((code) => code.toLowerCase())
    .filter((code) => (CURRENCIES as readonly string[]).includes(code))
  return known.length > 0 ? [...new Set(known)] : CURRENCIES
}

/**
 * The fallback is for null and undefined alone: a stored 0 stays '0' and a stored '' stays ''.
 */
const textOf = (value: WireNumber | null | undefined, fallback = '') => String(value ?? fallback)

/** The day in UTC, by which the back end counts the days that are left. */
const dayOfDueDate = (moment: string | null | undefined) =>
  moment && !Number.isNaN(Date.parse(moment)) ? new Date(moment).toISOString().slice(0, 10) : ''

/**
 * A missing is_global_listing counts as true, while a missing is_hidden counts as false. For the
 * hours and the subscription status an empty text also falls through to the next choice, as these
 * use || and not ??. Places start without changes, since the store's own record isn't asked for
 * them. A due moment of 23:30 at UTC-4 shows as the following day.
 */
export const valuesOf = (store: Store): StoredStoreValues => ({
  name: textOf(store.name),
  description: textOf(store.description),
  store_type: store.store_type ?? 'papeleria',
  logo_url: textOf(store.logo_url),
  cover_url: textOf(store.cover_url),
  is_hidden: store.is_hidden ?? false,
  commission: textOf(toNumber(store.commission_percentage)),
  currencies: currenciesOf(store),
  level: textOf(store.level, '3'),
  franchise: textOf(store.franchise_id),
  is_global_listing: store.is_global_listing !== false,
  places: NEW_STORE.places,
  contact_phone: textOf(store.contact_phone),
  contact_email: textOf(store.contact_email),
  website_url: textOf(store.website_url),
  city: textOf(store.location?.city),
  address: textOf(store.location?.address),
  hours: store.operating_hours?.schedule || textOf(store.settings?.open_hours?.summary),
  subscription_status: store.subscription_status || 'active',
  due_date: dayOfDueDate(store.subscription_next_due_date),
  grace_days: textOf(store.subscription_grace_period_days, '5'),
  notify_days: textOf(store.subscription_notify_days_before, '7'),
})

/**
 * Accepts digits with blanks around them, and also an empty text. '-1' and '2.5' fail, so no lower
 * bound has to be checked elsewhere.
 */
const isWhole = (text: string) => /^\d*$/.test(text.trim())

/**
 * False means that the field has no error. '100' passes, '101' fails on the bound and '5.5' on the
 * pattern; an empty text counts as 0 and passes.
 */
export const checkStore = (values: StoreValues): FormErrors<StoreValues> => ({
  commission:
    (!isWhole(values.commission) || Number(values.commission) > 100) &&
    'Escribe un número entero de 0 a 100',
})

/**
 * The days have no upper bound, unlike the commission.
 */
export const checkStoredStore = (values: StoredStoreValues): FormErrors<StoredStoreValues> => ({
  ...checkStore(values),
  grace_days: !isWhole(values.grace_days) && 'Escribe un número entero',
  notify_days: !isWhole(values.notify_days) && 'Escribe un número entero',
})

/** The trimmed text; undefined for an empty one, which isn't sent. */
const filled = (text: string) => text.trim() || undefined

const whereaboutsOf = ({ city, address }: StoreValues): Whereabouts => ({
  address: filled(address),
  city: filled(city),
})

/**
 * The part of the payload that newStoreOf and saveOf build alike. Blank hours leave out the whole
 * operating_hours object instead of sending an empty schedule.
 */
const sharedOf = (values: StoreValues) => ({
  store_type: values.store_type,
  commission_percentage: toNumber(values.commission),
  level: toNumber(values.level),
  contact_phone: filled(values.contact_phone),
  contact_email: filled(values.contact_email),
  website_url: filled(values.website_url),
  operating_hours: filled(values.hours) ? { schedule: values.hours.trim() } : undefined,
})

/**
 * Only null follows the name. A slug that was typed and then emptied is "", which ?? keeps as it
 * is.
 */
export const slugOf = ({ slug, name }: NewStoreValues) => slug ?? slugify(name)

/**
 * Name and description are sent even when empty, whereas saveOf leaves empty ones out. Ticked
 * currencies ['ves', 'coins'] go out as ['coins', 'ves']. Only the added places matter here, as a
 * new store has none to remove, and without any the key is undefined.
 */
export const newStoreOf = (values: NewStoreValues): StoreCreatePayload => ({
  ...sharedOf(values),
  name: values.name.trim(),
  slug: slugOf(values),
  description: values.description.trim(),
  currency_config: values.currency_config,
  allowed_currencies: CURRENCIES.filter((code) => values.currencies.includes(code)),
  franchise_id: values.franchise || undefined,
  place_ids: values.places.added.length > 0 ? [...values.places.added] : undefined,
  location: whereaboutsOf(values),
})

/**
 * An emptied due date becomes null, not undefined, so that JSON keeps the key and the call can say
 * that there is no date.
 */
const subscriptionOf = (values: StoredStoreValues): StoreSubscription => ({
  subscription_status: values.subscription_status,
  subscription_next_due_date: withCentury(values.due_date) || null,
  subscription_grace_period_days: toNumber(values.grace_days),
  subscription_notify_days_before: toNumber(values.notify_days),
})

/** All that "Guardar cambios" sends, in three kinds of calls. */
export interface StoreSave {
  settings: StoreAdminSettings
  link: StoreFranchiseLink
  /**
   * Still only changes: syncStoreHierarchy sets them against the linked places when it runs.
   */
  places: PlaceChanges
}

/**
 * The subscription fields are added for isMavo alone; spreading false adds no keys. An empty
 * franchise becomes null, so the link always names its franchise_id.
 */
export const saveOf = (values: StoredStoreValues, isMavo: boolean): StoreSave => ({
  settings: {
    ...sharedOf(values),
    name: filled(values.name),
    description: filled(values.description),
    logo_url: filled(values.logo_url),
    cover_url: filled(values.cover_url),
    is_hidden: values.is_hidden,
    allowed_currencies: [...values.currencies],
    location_patch: whereaboutsOf(values),
    ...(isMavo && subscriptionOf(values)),
  },
  link: {
    franchise_id: values.franchise || null,
    is_global_listing: values.is_global_listing,
  },
  places: values.places,
})

/** The store's pictures before a save, to recognise new ones: their addresses come from the back end. */
export type Face = Pick<Store, 'logo_url' | 'cover_url'>

/** Whether everything in a save is stored. */
export function isSaved(
  { settings, link, places }: StoreSave,
  store: Store,
  storedPlaces: readonly WireId[],
  before: Face,
): boolean {
  // Passes true so that the subscription fields are there to compare with, whether or not the save
  // holds them. Franchise ids are compared with null as "". Places are done when each added one is
  // stored and no removed one is: added [3] and removed [2] fit stored [1, 3], but not [1, 2, 3].
  const now = saveOf(valuesOf(store), true)
  return (
    isStored(settings, now.settings, before) &&
    sameId(link.franchise_id ?? '', now.link.franchise_id ?? '') &&
    link.is_global_listing === now.link.is_global_listing &&
    without(places.added, storedPlaces).length === 0 &&
    !places.removed.some((id) => hasId(storedPlaces, id))
  )
}
