/*
 * Builds the stored records of the market's smaller stores from short literal entries.
 * `marketStores` calls `shops`, which runs the trip and branch helpers, and then lays each entry
 * over a set of defaults, so an entry states only what differs. Each short product tuple becomes a
 * full product in the same way. Nothing is kept between calls: trip dates are counted again each
 * time, and ids come from an entry's position, slug and picture name.
 */
import type { Product, TravelPlan } from '@/store/records'
import { inDays } from '../server/storeDays.ts'
import type { StoredStore } from '../server/world.ts'

/** The smaller stores that fill the market: a few things each, and no staff. */

const UPDATED = '2026-12-01T12:00:00Z'
/**
 * Also the default location. The stores that use it share this one object, so changing it in place
 * for one would move the others too; `placeWith` builds a new place instead.
 */
const LA_FLORIDA = { city: 'Caracas', address: 'Av. Los Samanes, La Florida' }
/**
 * Takes a bare file name, without folder or extension: 'petralogo' gives
 * '/uploads/petralogo.webp'.
 */
const picture = (name: string) => `/uploads/${name}.webp`

/**
 * The picture name also ends the product's id, so it must be unique within a shop. `fields` are
 * laid over the product's defaults last, and win.
 */
type Thing = [picture: string, name: string, price: number, fields?: Partial<Product>]

/**
 * Any store field given here replaces the default. `look`, `category` and `sells` are taken out
 * before the rest is copied, so they don't reach the stored record.
 */
interface Shop extends Partial<StoredStore> {
  /**
   * Starts the id of each product, as in 'el-conuco-mango', so two shops can't share one.
   */
  slug: string
  name: string
  /** The first part of its pictures' names. */
  look: string
  /**
   * The name of the shop's single category, whose id is `look`.
   */
  category: string
  sells: Thing[]
}

/**
 * The null stock replaces the default of 30 pieces; a trip's places are counted in its plan
 * instead.
 */
const trip = (description: string, plan: TravelPlan): Partial<Product> => ({
  description,
  stock: null,
  product_type: 'service',
  service_subtype: 'travel_plan',
  travel_plan_details: plan,
})

/**
 * The figures depend on each other: days 30 to 32 make three days with both ends counted, and 10
 * of 12 places booked leave the two that the badge hints at.
 */
const canaima = () =>
  trip('Tres días entre tepuyes, con guías pemones.\nDormimos en hamacas frente al salto.', {
    id: 'plan-canaima',
    promo_badge: 'Últimos cupos',
    destination: 'Canaima, Bolívar',
    transport_type: 'Avioneta y curiara',
    departure_at: inDays(30),
    return_at: inDays(32),
    duration_days: 3,
    total_capacity: 12,
    booked_count: 10,
    gallery_urls: [picture('canaima'), picture('laguna')],
    highlights: ['Salto Ángel', 'Laguna de Canaima', 'Salto El Sapo', 'Noche en campamento'],
    includes: ['Traslados', 'Desayuno y almuerzo', 'Fotos del viaje', 'Seguro de viajero'],
    excludes: ['Entrada al parque', 'Propinas'],
    itinerary: [
      'Vuelo a Canaima y paseo por la laguna',
      'En curiara hasta el Salto Ángel',
      'Salto El Sapo y regreso',
    ],
    meeting_point: 'Aeropuerto de Puerto Ordaz, 7:00 a. m.',
    cancellation_policy: 'Te devolvemos todo hasta diez días antes de la salida.',
  })

/**
 * Once the departure has passed, `isActive` takes the trip off sale, so the date is counted from
 * the day of the call and not written out.
 */
const morrocoy = () =>
  trip('Un día de arena blanca en Cayo Sombrero, con almuerzo frente al mar.', {
    id: 'plan-morrocoy',
    destination: 'Morrocoy, Falcón',
    transport_type: 'Autobús y lancha',
    departure_at: inDays(12),
    duration_days: 1,
    total_capacity: 32,
    booked_count: 9,
    highlights: ['Cayo Sombrero', 'Los Juanes'],
    includes: ['Lancha', 'Almuerzo', 'Hielo y toldo'],
    meeting_point: 'Plaza Venezuela, 5:00 a. m.',
  })

/**
 * The branches share their franchise, pictures and category id. Only the slug keeps their product
 * ids apart, as in 'dona-petra-lecheria-arepa'.
 */
const petra = (
  branch: string,
  slug: string,
  location: Shop['location'],
  place_ids: string[],
): Shop => ({
  slug: `dona-petra-${slug}`,
  name: `Doña Petra ${branch}`,
  description: 'Arepas y cachapas al budare, a toda hora',
  store_type: 'restaurante',
  location,
  franchise_id: 'franchise-petra',
  is_global_listing: false,
  place_ids,
  look: 'petra',
  category: 'Del budare',
  sells: [
    ['arepa', 'Arepa reina pepiada', 3.8],
    ['cachapa', 'Cachapa con cochino', 6.5],
    ['papelon', 'Papelón con limón', 1.2],
  ],
})

/**
 * The order decides the ids: the first entry gets 151, the last 158. An entry put in the middle
 * would shift the ids of those after it, so add new ones at the end.
 */
const shops = (): Shop[] => [
  {
    slug: 'el-conuco',
    name: 'Frutería El Conuco',
    description: 'Frutas del día, directo del productor',
    place_ids: ['place-saman', 'place-feria'],
    look: 'conuco',
    category: 'Frutas',
    sells: [
      ['mango', 'Mango de hilacha, 1 kg', 1.4],
      ['aguacate', 'Aguacate criollo', 1.1],
      ['patilla', 'Patilla entera', 3.2],
    ],
  },
  {
    slug: 'don-chucho',
    name: 'Ferretería Don Chucho',
    description: 'Todo para la casa y el taller, desde 1978',
    location: { city: 'Lechería' },
    can_do_delivery: false,
    place_ids: ['place-marina'],
    look: 'chucho',
    category: 'Hogar',
    sells: [
      ['martillo', 'Martillo de uña', 7],
      ['bombillo', 'Bombillo recargable', 4.5],
      ['greca', 'Cafetera de greca', 14.5],
    ],
  },
  {
    slug: 'avila-norte',
    name: 'Café Ávila Norte',
    description: 'Café de Boconó, tostado cada semana',
    place_ids: ['place-saman', 'place-feria', 'place-noche'],
    look: 'avila',
    category: 'Cafetería',
    sells: [
      ['molido', 'Café molido 500 g', 6.8],
      ['tortacafe', 'Torta de café', 3.2],
      ['guayoyo', 'Guayoyo grande', 1],
    ],
  },
  {
    slug: 'perinola',
    name: 'Juguetería Perinola',
    description: 'Juguetes de madera y juegos de siempre',
    location: { city: 'Caracas', address: 'Plaza Los Palos Grandes' },
    place_ids: ['place-feria', 'place-noche'],
    look: 'perinola',
    category: 'Juguetes',
    sells: [
      ['oso', 'Oso de peluche', 11],
      ['papagayo', 'Papagayo de colores', 4],
      ['yoyo', 'Yoyo de madera', 2.5],
    ],
  },
  {
    slug: 'rumbo-sur',
    name: 'Rumbo Sur Excursiones',
    description: 'Playas, ríos y tepuyes en grupos pequeños',
    store_type: 'viajes',
    location: { city: 'Lechería' },
    can_do_delivery: false,
    place_ids: ['place-marina'],
    look: 'rumbo',
    category: 'Viajes',
    sells: [
      ['canaima', 'Canaima y el Salto Ángel', 420, canaima()],
      ['morrocoy', 'Full day en Morrocoy', 35, morrocoy()],
    ],
  },
  petra('La Florida', 'la-florida', LA_FLORIDA, ['place-saman']),
  petra('El Hatillo', 'el-hatillo', { city: 'Caracas', address: 'Casco histórico, El Hatillo' }, [
    'place-noche',
  ]),
  petra('Lechería', 'lecheria', { city: 'Lechería', address: 'Av. Américo Vespucio' }, [
    'place-marina',
  ]),
]

/**
 * The spreads come last so that an entry beats the defaults: Rumbo Sur stays 'viajes' without
 * delivery, and its trips keep their null stock. The id's fixed part leaves room for exactly three
 * digits.
 */
export const marketStores = (): StoredStore[] =>
  shops().map(({ look, category, sells, ...store }, index) => ({
    id: `00000000-0000-4000-8000-000000000${151 + index}`,
    store_type: 'minorista',
    level: 3,
    logo_url: picture(`${look}logo`),
    cover_url: picture(`${look}front`),
    updated_at: UPDATED,
    subscription_status: 'active',
    can_do_delivery: true,
    location: LA_FLORIDA,
    settings: { catalog_display_currencies: ['usdt', 'fires'], header_layout: 'compact' },
    categories: [{ id: look, name: category }],
    products: sells.map(([thing, name, price_usdt, fields]) => ({
      id: `${store.slug}-${thing}`,
      name,
      price_usdt,
      category_id: look,
      image_url: picture(thing),
      accepts_fires: true,
      stock: 30,
      updated_at: UPDATED,
      ...fields,
    })),
    ...store,
  }))
