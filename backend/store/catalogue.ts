/*
 * Builds the stores with which a world begins, as plain records. Each store has its own function,
 * where a small helper fills in what its products have in common and `group` turns short lists
 * into their options. The salon takes its services from the spa's, so a change there reaches both.
 * `seededStores` gathers these stores and those of the market into one list. Tests refer to the
 * products by id and calculate with their prices.
 */
import type { Product, ProductModifier } from '@/store/records'
import { STORES } from '../server/people.ts'
import { inDays } from '../server/storeDays.ts'
import type { StoredStore } from '../server/world.ts'
import { marketStores } from './marketStores.ts'

/**
 * The item helpers pass a product's id without its store's prefix: `cachito` gives
 * `/uploads/cachito.webp`. A new product therefore needs a picture named like its id.
 */
const picture = (name: string) => `/uploads/${name}.webp`
/**
 * One fixed time for all stores and products built here, so that it doesn't differ from one start
 * to the next.
 */
const UPDATED = '2026-12-01T12:00:00Z'

/** The options of one group, each as [name, extra dollars, further fields]. */
const group = (
  name: string,
  max_selection: number,
  options: [name: string, extra?: number, fields?: Partial<ProductModifier>][],
): ProductModifier[] =>
  options.map(([option, extra = 0, fields]) => ({
    id: `${name}-${option}`.toLowerCase().replaceAll(/[^a-z0-9]+/g, '-'),
    group_name: name,
    name: option,
    max_selection,
    price_adjustment_usdt: extra,
    ...fields,
  }))

/**
 * The correction tests calculate with these ids and prices: two `espiga-panjamon` at 12 make an
 * order of 24, and two `espiga-canilla` at 0.8 make 1.60. The empanada's stock of 23 is the sum of
 * its fillings, 12 + 3 + 8 + 0, so one filling starts sold out. Keep that sum when changing a
 * filling.
 */
function bakery(): StoredStore {
  // `fields` is spread last and wins over the defaults: the quesillo has 7 in stock instead of 40,
  // and the malta doesn't accept fires. The id gets the store's prefix, so `canilla` is found as
  // `espiga-canilla`.
  const item = (
    id: string,
    category_id: string,
    name: string,
    price_usdt: number,
    fields: Partial<Product> = {},
  ): Product => ({
    id: `espiga-${id}`,
    name,
    category_id,
    price_usdt,
    accepts_fires: true,
    image_url: picture(id),
    stock: 40,
    updated_at: UPDATED,
    ...fields,
  })
  // The entry of `STORES` is spread first, so a field written below replaces one of the same name.
  // The same holds for the other stores here. A product's `category_id` has to match an id in
  // `categories`.
  return {
    ...STORES.espiga,
    store_type: 'restaurante',
    commission_percentage: 3,
    currency_config: { base: 'usdt', accepted: ['usdt', 'fires'] },
    level: 3,
    logo_url: picture('espigalogo'),
    cover_url: picture('espigacover'),
    cover_thumb_url: picture('espigafront'),
    description: 'Pan caliente desde las seis, cachitos y café',
    place_ids: ['place-saman', 'place-feria'],
    updated_at: UPDATED,
    subscription_status: 'active',
    subscription_next_due_date: inDays(23),
    can_do_delivery: true,
    location: {
      address: 'Av. Francisco de Miranda, Chacao, Caracas',
      label: 'Chacao',
      city: 'Caracas',
      lat: 10.4925,
      lng: -66.8562,
    },
    settings: {
      catalog_display_currencies: ['usdt', 'ves', 'fires'],
      header_layout: 'normal',
      tables_count: 8,
      seller_commissions: { default: 5, by_role: { seller: 1 } },
      payment_methods: {
        bs_transfer: {
          instructions: 'Banco: 0134 Banesco\nTeléfono: 0414-5550102\nCédula: V-12345678',
        },
        usdt_tron: { enabled: false },
      },
    },
    categories: [
      { id: 'panes', name: 'Panes', sort_order: 0 },
      { id: 'desayunos', name: 'Desayunos', sort_order: 1 },
      { id: 'dulces', name: 'Dulces', sort_order: 2 },
      { id: 'bebidas', name: 'Bebidas', sort_order: 3 },
    ],
    products: [
      item('cachito', 'panes', 'Cachito de jamón', 1.5, {
        description: 'Recién horneado, relleno de jamón ahumado.',
        modifiers: group('Extras', 2, [
          ['Extra queso', 0.3],
          ['Tocineta', 0.5],
        ]),
      }),
      item('canilla', 'panes', 'Pan canilla', 0.8),
      item('panjamon', 'panes', 'Pan de jamón', 12, {
        description: 'El de diciembre: jamón, aceitunas y pasas.',
      }),
      item('desayuno', 'desayunos', 'Desayuno criollo', 5.5, {
        description: 'Perico, caraotas, queso, arepas y tu bebida.',
        modifiers: [
          ...group('Bebida', 1, [['Café marrón'], ['Jugo de parchita', 0.75], ['Malta', 0.5]]),
          ...group('Adicionales', 2, [
            ['Aguacate', 0.8],
            ['Carne mechada', 1.5],
            ['Nata', 0.4],
          ]),
        ],
      }),
      item('empanada', 'desayunos', 'Empanada', 1, {
        description: 'De maíz, frita al momento. Cuenta cuántas quieres de cada una.',
        stock: 23,
        modifiers: group('Relleno', 12, [
          ['Carne', 0, { tracks_stock: true, modifier_stock: 12 }],
          ['Pollo', 0, { tracks_stock: true, modifier_stock: 3 }],
          ['Pabellón', 0.5, { tracks_stock: true, modifier_stock: 8 }],
          ['Cazón', 0.4, { tracks_stock: true, modifier_stock: 0 }],
        ]),
      }),
      item('pastelito', 'desayunos', 'Pastelito andino', 1.3),
      item('queso', 'desayunos', 'Queso guayanés', 4.2, { description: 'Medio kilo.' }),
      item('golfeado', 'dulces', 'Golfeado', 1.2, { description: 'Con papelón y queso de mano.' }),
      item('tresleches', 'dulces', 'Torta tres leches', 3.5, { stock: 6 }),
      item('quesillo', 'dulces', 'Quesillo', 2.4, { stock: 7 }),
      item('cafe', 'bebidas', 'Café marrón', 0.9, {
        modifiers: group('Tamaño', 1, [['Pequeño'], ['Grande', 0.4]]),
      }),
      item('parchita', 'bebidas', 'Jugo de parchita', 1.75, { stock: 12 }),
      item('malta', 'bebidas', 'Malta', 1.1, { accepts_fires: false }),
    ],
  }
}

/**
 * Brings together the kinds of product that the bakery lacks: services with a calendar, a trip
 * with seats, and a gift card with a dedication. The trip has 18 seats with 11 booked, which
 * leaves 7. `count` in `backend/stock.ts` changes `booked_count` for a demand of kind `seats`, not
 * `stock`.
 */
function spa(): StoredStore {
  // Unlike the bakery's helper, this one sets no stock and no category. The shirt and the cream
  // state their own stock, and the services, the trip and the gift card go without.
  const item = (
    id: string,
    name: string,
    price_usdt: number,
    fields: Partial<Product>,
  ): Product => ({
    id: `brisa-${id}`,
    name,
    price_usdt,
    image_url: picture(id),
    accepts_fires: true,
    updated_at: UPDATED,
    ...fields,
  })
  // `as const` keeps `product_type` as the literal 'service'. Otherwise it would widen to string
  // before it is spread into a product's fields.
  const service = { product_type: 'service', category_id: 'servicios' } as const
  // The three bookable services share this one array, so changing the option in place for one
  // changes it for the others. Its id becomes `cita-elegir-horario-calendario`: `group` turns each
  // run of characters other than a-z and 0-9 into one hyphen. An accented letter counts as such a
  // character, so "Café marrón" under "Bebida" becomes `bebida-caf-marr-n`.
  const booking = group('Cita', 1, [['Elegir horario #calendario']])
  return {
    ...STORES.brisa,
    store_type: 'estetica',
    level: 3,
    logo_url: picture('brisalogo'),
    cover_url: picture('brisacover'),
    cover_thumb_url: picture('brisafront'),
    description: 'Belleza, masajes y escapadas a la playa',
    place_ids: ['place-saman'],
    updated_at: UPDATED,
    subscription_status: 'active',
    can_do_delivery: true,
    location: {
      address: 'Calle Madrid, Las Mercedes, Caracas',
      label: 'Las Mercedes',
      city: 'Caracas',
    },
    settings: { catalog_display_currencies: ['usdt', 'fires'], header_layout: 'compact' },
    categories: [
      { id: 'servicios', name: 'Servicios' },
      { id: 'viajes', name: 'Viajes' },
      { id: 'tienda', name: 'Tienda' },
    ],
    products: [
      item('corte', 'Corte de cabello', 12, {
        ...service,
        has_calendar: true,
        description: 'Lavado, corte y secado.',
        modifiers: booking,
      }),
      item('manicure', 'Manicure', 9, { ...service, has_calendar: true, modifiers: booking }),
      item('masaje', 'Masaje relajante', 25, {
        ...service,
        has_calendar: true,
        modifiers: booking,
      }),
      item('losroques', 'Escapada a Los Roques', 180, {
        product_type: 'service',
        service_subtype: 'travel_plan',
        category_id: 'viajes',
        description: 'Dos días de playa con vuelo, posada y comidas.',
        travel_plan_details: {
          id: 'plan-roques',
          is_public_visible: true,
          promo_badge: 'Quedan pocos cupos',
          destination: 'Los Roques',
          transport_type: 'Avión',
          departure_at: inDays(45),
          total_capacity: 18,
          booked_count: 11,
          highlights: ['Cayo de Agua', 'Snorkel', 'Cena en la playa'],
          includes: ['Vuelo ida y vuelta', 'Posada', 'Comidas'],
          meeting_point: 'Terminal auxiliar de Maiquetía',
          cancellation_policy: 'Hasta 15 días antes devolvemos todo; después, la mitad.',
        },
      }),
      item('franela', 'Franela Brisa', 14, {
        category_id: 'tienda',
        stock: 25,
        description: 'Algodón suave.',
        modifiers: group('Color', 1, [['Azul'], ['Blanco'], ['Negro']]),
      }),
      item('regalo', 'Tarjeta de regalo', 20, {
        category_id: 'tienda',
        product_type: 'service',
        description: 'Con la dedicatoria que tú escribas.',
        modifiers: group('Dedicatoria', 1, [['Escribir dedicatoria #regalo']]),
      }),
      item('crema', 'Crema hidratante', 7.5, { category_id: 'tienda', stock: 18 }),
    ],
  }
}

/** The spa's services without its trips, in a store that is not listed in the market. */
function salon(): StoredStore {
  // `has_calendar` is what picks the haircut, the manicure and the massage; the trip and the goods
  // don't have it. A further service with a calendar in the spa would also appear here. The call
  // builds a spa of its own, so the two stores share no product objects.
  const services = spa().products.filter(({ has_calendar }) => has_calendar)
  // The copies get new ids, `brisa-corte` becoming `aurora-corte`, so that no product id occurs in
  // both stores. Their `category_id` is copied as it is, which is why the category here must also
  // be called `servicios`. The pictures stay those of the spa.
  return {
    ...STORES.aurora,
    store_type: 'estetica',
    level: 3,
    is_hidden: true,
    description: 'Cabello, uñas y masajes, con cita',
    updated_at: UPDATED,
    subscription_status: 'active',
    location: { address: 'Av. Andrés Bello, Los Palos Grandes, Caracas', city: 'Caracas' },
    settings: { catalog_display_currencies: ['usdt', 'ves'] },
    categories: [{ id: 'servicios', name: 'Servicios' }],
    products: services.map((one) => ({ ...one, id: String(one.id).replace('brisa', 'aurora') })),
  }
}

/** Sells a letter that is filled in, and the making of a CV. */
function stationer(): StoredStore {
  // Every product of this store is a service with a single option in a group that allows one
  // choice. The text after `#` is part of the option's name, and goes into its id as well: "Llenar
  // formulario #constancia" gives `tus-datos-llenar-formulario-constancia`.
  const paper = (
    id: string,
    name: string,
    price_usdt: number,
    description: string,
    option: string,
  ): Product => ({
    id: `pluma-${id}`,
    name,
    description,
    price_usdt,
    product_type: 'service',
    category_id: 'documentos',
    image_url: picture(id),
    accepts_fires: true,
    modifiers: group('Tus datos', 1, [[option]]),
    updated_at: UPDATED,
  })
  return {
    ...STORES.pluma,
    store_type: 'minorista',
    level: 3,
    logo_url: picture('plumalogo'),
    cover_url: picture('plumafront'),
    description: 'Cartas, constancias y currículums, desde tu teléfono',
    updated_at: UPDATED,
    subscription_status: 'active',
    location: { address: 'Av. Urdaneta, La Candelaria, Caracas', city: 'Caracas' },
    settings: { catalog_display_currencies: ['usdt', 'ves', 'fires'], header_layout: 'compact' },
    categories: [{ id: 'documentos', name: 'Documentos' }],
    products: [
      paper(
        'constancia',
        'Constancia de trabajo',
        1,
        'Responde cinco preguntas y recibe el PDF con tu factura.',
        'Llenar formulario #constancia',
      ),
      paper(
        'curriculum',
        'Currículum',
        2,
        'Elige una plantilla, escribe tus datos y recibe el PDF con tu factura.',
        'Hacer mi currículum #nuevocur',
      ),
    ],
  }
}

/**
 * A function and not a constant, because sales write into the products: `takeStock` lowers their
 * stock in place. With one shared list, what was sold in one world would be missing in the next.
 */
export const seededStores = (): StoredStore[] => [
  bakery(),
  spa(),
  salon(),
  ...marketStores(),
  stationer(),
]
