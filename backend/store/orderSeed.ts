/*
 * Turns short descriptions of past sales into the full stored orders that two seeded stores start
 * with. Each description gives a time, product lines and parts of the invoice. A converter finds
 * the products in the store's seeded catalogue, prices them, works out totals and payment, and
 * fills in defaults. The position in a store's list becomes the invoice number, so the order in
 * which the lists are joined matters.
 */
import { toNumber } from '@/core/numbers'
import type { OrderPayment } from '@/store/orders/orderRecords'
import { unitPriceUsd } from '@/store/products/prices'
import { bookingOf, tripOf } from '@/store/products/trips'
import { cents } from '../server/money.ts'
import { PEOPLE, STORES } from '../server/people.ts'
import type { StoredStore } from '../server/world.ts'
import { seededStores } from './catalogue.ts'
import { amountsBy } from './orderPayment.ts'
import type { StoredOrder } from './storedOrder.ts'
import { DAYS_OF_TRADE, duringShift, everydayOrders, lately, type PastOrder } from './tradeSeed.ts'

/**
 * Every order made here uses these rates: they convert its total to total_bsv, go to amountsBy for
 * the payment, and are stored with the order.
 */
const RATES = { bs: 245.1, fires: 100 }
const MARIA = { name: PEOPLE.maria.name, ci: 'V-18.456.201', phone: '+584145550100' }

/** What the bakery sold first: the invoices 1, 2 and 3. */
const firstOrders = (): PastOrder[] => [
  {
    at: duringShift(DAYS_OF_TRADE, 0.1),
    type: 'delivery',
    customer_id: PEOPLE.maria.id,
    lines: [
      ['desayuno', 2, 'Jugo de parchita', 'Aguacate', 'Carne mechada'],
      ['cachito', 4, 'Extra queso'],
      ['cafe', 2, 'Grande'],
      ['tresleches', 1],
    ],
    invoice: {
      customer: MARIA,
      delivery_info: { address: 'Av. Principal de Los Palos Grandes, edif. Ávila, piso 4' },
      delivery_fee_usdt: 2.48,
      delivery_photo_url: '/uploads/desayuno.webp',
    },
  },
  {
    at: duringShift(DAYS_OF_TRADE, 0.4),
    type: 'pickup',
    customer_id: PEOPLE.maria.id,
    lines: [
      ['panjamon', 1],
      ['golfeado', 3],
    ],
    invoice: { customer: MARIA, discount_usdt: 1.5 },
  },
  {
    at: duringShift(DAYS_OF_TRADE, 0.7),
    type: 'pickup',
    lines: [
      ['canilla', 4],
      ['queso', 1],
    ],
    invoice: { customer: { name: 'José Rangel', phone: '+584125550177' } },
  },
]

/**
 * Status fields given here replace the defaults of toOrder. The first order gives no status, so it
 * stays completed while its transport status is delivered_pending.
 */
const openOrders = (): PastOrder[] => [
  {
    id: 'espiga-order-delivered',
    at: lately(34),
    type: 'delivery',
    transport_status: 'delivered_pending',
    transport_driver_username: 'carlos',
    transport_driver_user_id: PEOPLE.carlos.id,
    lines: [['panjamon', 2]],
    invoice: {
      customer: { name: 'Carla Soto', phone: '+584245550131' },
      delivery_info: { address: 'Calle Sucre, Chacao, edif. Mónaco' },
      delivery_fee_usdt: 2.2,
      delivery_photo_url: '/uploads/panjamon.webp',
    },
  },
  {
    at: lately(18),
    type: 'pickup',
    status: 'ready',
    lines: [
      ['cachito', 4, 'Extra queso'],
      ['malta', 2],
    ],
    invoice: { customer: { name: 'Ana Rivas', phone: '+584165550142' } },
  },
  {
    at: lately(9),
    type: 'dine_in',
    status: 'preparing',
    seller: 'sofia',
    paidBy: 'bs_pos',
    lines: [
      ['desayuno', 2, 'Café marrón', 'Aguacate'],
      ['parchita', 1],
    ],
    invoice: { table_number: 'Mesa 1' },
  },
  // This order waits at the counter for a customer who pays with Fires.
  {
    id: 'espiga-order-qr',
    at: lately(0),
    type: 'dine_in',
    status: 'pending',
    payment_status: 'unpaid',
    payment_method: { source: 'pos_qr', fires: 0 },
    seller: 'sofia',
    lines: [
      ['cafe', 1, 'Pequeño'],
      ['golfeado', 1],
    ],
    invoice: { table_number: 'Mesa 3' },
  },
]

/** María's trip, and the massage that she has an appointment for. */
const spaOrder = (): PastOrder => ({
  id: 'brisa-order-1',
  at: Date.now() - 4 * 86_400_000,
  type: 'pickup',
  status: 'confirmed',
  customer_id: PEOPLE.maria.id,
  lines: [
    ['losroques', 2],
    ['masaje', 1],
  ],
  invoice: { customer: MARIA },
})

/**
 * It needs its own id: the fallback in toOrder would make espiga-order-2 of it, which is the id of
 * the bakery's second order.
 */
const orderWithoutDriver = (): PastOrder => ({
  id: 'brisa-order-2',
  at: lately(6),
  type: 'delivery',
  status: 'confirmed',
  lines: [['crema', 2]],
  invoice: {
    customer: { name: 'Elena Mora', phone: '+584125550164' },
    delivery_info: { address: 'Av. Libertador, edif. Siclar, piso 2' },
    delivery_fee_usdt: 1.85,
  },
})

/**
 * The 0 stands before the spread so that amountsBy can replace it. A sale with a seller counts as
 * made at the till, any other as made online.
 */
function paymentOf({ paidBy = 'bs_transfer', seller }: PastOrder, total: number): OrderPayment {
  const source = seller ? 'pos' : 'storefront'
  return { source, bs_transfer: 0, ...amountsBy(paidBy, total, RATES) }
}

/** Makes a past order, priced as a new one is. */
function toOrder(store: StoredStore, past: PastOrder, invoice_number: number): StoredOrder {
  // paidBy is dropped here because only paymentOf needs it. What is left in fields is spread into
  // the order below.
  const { at, lines, invoice, seller, paidBy: _, ...fields } = past
  const id = past.id ?? `espiga-order-${invoice_number}`
  const created_at = new Date(at).toISOString()
  const items = lines.map(([name, quantity, ...options], line) => {
    // The name is matched with the end of the product id, so cafe finds an id that ends in -cafe.
    // A name that the catalogue lacks makes the next line throw.
    const product = store.products.find((known) => String(known.id).endsWith(`-${name}`))!
    // Option names that the product doesn't have are dropped without an error.
    const modifiers = product.modifiers?.filter((option) => options.includes(option.name)) ?? []
    // Seats follow the quantity, so a line with 2 trips books 2 seats.
    const trip = tripOf(product)
    return {
      id: `${id}-${line + 1}`,
      product_id: product.id,
      product_name: product.name,
      quantity,
      price_usdt: unitPriceUsd(product, modifiers),
      modifiers,
      travel_booking: trip && { ...bookingOf(trip, []), seats: quantity },
    }
  })
  const subtotal = cents(items.reduce((sum, item) => sum + item.price_usdt * item.quantity, 0))
  const { delivery_fee_usdt = 0, discount_usdt = 0 } = invoice
  // A subtotal of 10 with a fee of 2.48 and a discount of 1.5 gives 10.98.
  const total_usdt = cents(subtotal + delivery_fee_usdt - discount_usdt)
  // The place of the spreads matters: fields can replace the status, payment and customer above
  // it, but not the totals and items below it. In the invoice, the given parts come last and win.
  return {
    id,
    store_id: store.id,
    invoice_number,
    status: 'completed',
    payment_status: 'paid',
    payment_method: paymentOf(past, total_usdt),
    customer_id: null,
    seller_id: seller && PEOPLE[seller].id,
    commission_percentage: toNumber(store.commission_percentage),
    ...fields,
    created_at,
    total_usdt,
    total_bsv: cents(total_usdt * RATES.bs),
    items,
    rates: RATES,
    invoice: {
      id,
      store_name: store.name,
      created_at,
      type: past.type,
      seller: seller && { name: PEOPLE[seller].name, username: seller },
      items,
      subtotal_usdt: subtotal,
      tax_usdt: 0,
      delivery_fee_usdt,
      discount_usdt,
      total_usdt,
      ...invoice,
    },
  }
}

export function seededOrders(): StoredOrder[] {
  const ordersOf = ({ id }: { id: string }, orders: PastOrder[]) => {
    const store = seededStores().find((known) => known.id === id)!
    return orders.map((past, index) => toOrder(store, past, index + 1))
  }
  // firstOrders has to stay in front to get the numbers 1 to 3. Numbers start again at 1 for the
  // second store.
  return [
    ...ordersOf(STORES.espiga, [...firstOrders(), ...everydayOrders(), ...openOrders()]),
    ...ordersOf(STORES.brisa, [spaOrder(), orderWithoutDriver()]),
  ]
}
