import { parseUrl } from '@/core/parseUrl'
import { readStoredJson, writeStored } from '@/core/storage'
import type { Store } from '@/store/records'
import { displayCurrenciesOf } from '../cartLines'
import type { Coordinates } from '@/core/coordinates'
import type { CartLine, DeliveryLocation, DeliveryQuote } from '@/store/cartRecords'

/** The address or link of a delivery location, as it was given; empty without one. */
export const addressOf = (location: DeliveryLocation | null | undefined): string =>
  (typeof location === 'string' ? location : location?.address) ?? ''

export function isMapLink(text: string): boolean {
  const host = parseUrl(text.trim())?.hostname.toLowerCase() ?? ''
  return host.includes('google.') || host === 'maps.app.goo.gl' || host === 'goo.gl'
}

const PAIR = String.raw`(-?\d{1,3}(?:\.\d+)?)\s*,\s*(-?\d{1,3}(?:\.\d+)?)(?![\d.])`
const WHOLE_TEXT = new RegExp(`^${PAIR}$`)
/** Where links carry a place, the surest first: what was searched for, then what the map shows. */
const IN_LINKS = [new RegExp(`[?&](?:query|q|ll)=(?:loc:)?${PAIR}`), new RegExp(`[@/=]${PAIR}`)]

const decoded = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * Where a typed place lies, when it says so: two numbers that are the whole text or part of a
 * link. "Calle 5, 10" is a street.
 */
export function extractCoordsFromText(text: string): Coordinates | null {
  const trimmed = text.trim()
  // A link may be encoded twice, when one application has handed it to another.
  const link = decoded(decoded(/https?:\/\/\S+/i.exec(trimmed)?.[0] ?? ''))
  const found =
    WHOLE_TEXT.exec(trimmed) ?? IN_LINKS.map((form) => form.exec(link)).find((match) => match)
  if (!found) return null
  const place = { lat: Number(found[1]), lng: Number(found[2]) }
  return Math.abs(place.lat) <= 90 && Math.abs(place.lng) <= 180 ? place : null
}

/** The line that carries a store's delivery fee through the cart. */
export function newDeliveryLine(
  store: Store,
  address: string,
  fee: number,
  quote: DeliveryQuote,
): CartLine {
  const now = new Date()
  const id = `delivery-${store.id}`
  const name = '🚚 Delivery'
  return {
    signature: `${id}-${now.getTime()}`,
    is_delivery: true,
    delivery_address: address,
    product: { id, name, price_usdt: fee, image_url: null },
    product_id: id,
    name,
    image_url: null,
    image_thumb_url: null,
    price: fee,
    unitPrice: fee,
    totalPrice: fee,
    quantity: 1,
    modifiers: [],
    doc_forms: {},
    appointment: null,
    extra: null,
    currency: 'USD',
    store_id: store.id,
    store_slug: store.slug,
    store_name: store.name,
    store_display_currencies: displayCurrenciesOf(store.settings),
    added_at: now.toISOString(),
    delivery_quote: quote,
  }
}

const RECENT_KEY = 'tq_store_delivery_recent_v1'
const RECENT_LIMIT = 8

export function readRecentPlaces(): string[] {
  const stored = readStoredJson<unknown>(RECENT_KEY)
  if (!Array.isArray(stored)) return []
  const isPlace = (entry: unknown): entry is string =>
    typeof entry === 'string' && entry.trim() !== ''
  return stored.filter(isPlace).slice(0, RECENT_LIMIT)
}

/** Puts a place first among the recent ones. */
export function saveRecentPlace(place: string): string[] {
  const others = readRecentPlaces().filter((known) => known !== place)
  const places = [place, ...others].slice(0, RECENT_LIMIT)
  writeStored(RECENT_KEY, places)
  return places
}
