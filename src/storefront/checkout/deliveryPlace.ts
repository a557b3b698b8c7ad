import { rowsOf, readKept, asText } from '@/core/kept'
import { parseUrl } from '@/core/parseUrl'
import { barePhone } from '@/core/phones'
import { extractCoordsFromText } from '@/core/places/typedPlace'
import { writeStored } from '@/core/storage'
import type { CartLine, DeliveryQuote } from '@/store/orders/cartRecords'
import type { Store } from '@/store/records'
import type { Place } from './keptPlaces'

/** A place as orders name it; null for a pickup, or without an address yet. */
export const deliveryInfoOf = ({ words, point }: Place) =>
  words.trim()
    ? { address: words, coords: point ?? extractCoordsFromText(words) ?? undefined }
    : null

/** Whether a text holds a map link. Its point counts then, not the words beside it. */
export const hasMapLink = (text: string): boolean =>
  text.split(/\s+/).some((word) => {
    const host = parseUrl(word)?.hostname.toLowerCase() ?? ''
    return host.includes('google.') || host === 'maps.app.goo.gl' || host === 'goo.gl'
  })

/** What a driver can read of a place, apart from its point on the map. */
function wordsOf(address: string): string {
  const words = address.replace(/\s*https?:\/\/\S+/gi, '').trim()
  return extractCoordsFromText(words) ? '' : words
}

/** A typed place with its point on the map. An older link is removed: the fee is for the first one. */
export const withMapLink = (typed: string, link: string): string =>
  [wordsOf(typed), link].filter(Boolean).join('\n')

/** A phone of another country, which drivers can't afford to call. */
const isForeign = (phone: string) => /^\+(?!58)\d{7}/.test(barePhone(phone))

/**
 * What a driver will miss at the door, while the buyer can still add it.
 * @param phone the buyer's; null if somebody else opens the door
 */
export function missingAtTheDoor(address: string, phone: string | null): string[] {
  const words = wordsOf(address)
  const isCallable = (phone !== null && !isForeign(phone)) || /\d{10}/.test(barePhone(words))
  return [
    ...(words ? [] : ['El transportista solo ve un punto en el mapa. Añade edificio y piso.']),
    ...(isCallable
      ? []
      : [
          'Escribe en la dirección quién recibe y su teléfono, para que el transportista pueda llamar.',
        ]),
  ]
}

/** The cart's line for a store's delivery fee. */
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
    // As for the goods: otherwise "Mi Bolso" finds no common way to pay for both.
    store_display_currencies: ['usdt'],
    added_at: now.toISOString(),
    delivery_quote: quote,
  }
}

const RECENT_KEY = 'tq_store_delivery_recent_v1'
const RECENT_LIMIT = 8

export function readRecentPlaces(): string[] {
  const places = readKept(RECENT_KEY, rowsOf(asText)) ?? []
  return places.filter((place) => place.trim() !== '').slice(0, RECENT_LIMIT)
}

/** Puts a place first among the recent ones. */
export function saveRecentPlace(place: string): string[] {
  const others = readRecentPlaces().filter((known) => known !== place)
  const places = [place, ...others].slice(0, RECENT_LIMIT)
  writeStored(RECENT_KEY, places)
  return places
}
