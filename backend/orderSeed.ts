/*
 * Builds the bakery's sample orders from a short table. Each entry names products and options, and
 * toOrder looks these up in the seeded catalogue, prices them, adds up the totals and numbers the
 * order by its position. An entry states only what differs from a completed and paid order.
 */
import type { Invoice, Order } from '@/store/orderRecords'
import { unitPriceUsd } from '@/store/prices'
import { seededStores } from './catalogue.ts'
import { cents } from './money.ts'
import type { StoredOrder } from './orders.ts'
import { PEOPLE, STORES } from './people.ts'

/**
 * The product is its id without "espiga-", and options are modifier names. They must match the
 * catalogue exactly: an unknown option is dropped silently, while an unknown product makes toOrder
 * throw.
 */
type Line = [product: string, quantity: number, ...options: string[]]

interface PastOrder extends Partial<
  Pick<StoredOrder, 'status' | 'payment_status' | 'payment_method'>
> {
  hoursAgo: number
  type: Order['type']
  lines: Line[]
  customer_id?: string
  invoice: Omit<Invoice, 'id'>
}

const BS_PER_USD = 245.1
const MARIA = { name: PEOPLE.maria.name, ci: 'V-18.456.201', phone: '+584145550100' }
const SOFIA = { name: PEOPLE.sofia.name, username: 'sofia' }

/** What the bakery sold lately, oldest first: the invoices 1, 2, 3 … */
const PAST_ORDERS: PastOrder[] = [
  {
    hoursAgo: 50,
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
      delivery_photo_url: '/seed/desayuno.webp',
    },
  },
  {
    hoursAgo: 21,
    type: 'pickup',
    customer_id: PEOPLE.maria.id,
    lines: [
      ['panjamon', 1],
      ['golfeado', 3],
    ],
    invoice: { customer: MARIA, discount_usdt: 1.5 },
  },
  {
    hoursAgo: 3,
    type: 'pickup',
    lines: [
      ['canilla', 4],
      ['queso', 1],
    ],
    invoice: { customer: { name: 'José Rangel', phone: '+584125550177' } },
  },
  // Waits at the counter for a customer who pays with Fires.
  {
    hoursAgo: 0,
    type: 'dine_in',
    status: 'pending',
    payment_status: 'unpaid',
    payment_method: { source: 'pos_qr', fires: 0 },
    lines: [
      ['cafe', 1, 'Pequeño'],
      ['golfeado', 1],
    ],
    invoice: { table_number: 'Mesa 3', seller: SOFIA },
  },
]

/** Prices a past order as a new one would be, and gives it the next number. */
function toOrder(past: PastOrder, index: number): StoredOrder {
  // What remains in fields is the type, the customer id and any status or payment values, which
  // later go over the defaults.
  const { hoursAgo, lines, invoice, ...fields } = past
  const store = seededStores().find(({ id }) => id === STORES.espiga.id)!
  const id = `espiga-order-${index + 1}`
  const created_at = new Date(Date.now() - hoursAgo * 3_600_000).toISOString()
  const items = lines.map(([name, quantity, ...options], line) => {
    const product = store.products.find((known) => known.id === `espiga-${name}`)!
    const modifiers = product.modifiers?.filter((option) => options.includes(option.name)) ?? []
    return {
      id: `${id}-${line + 1}`,
      product_id: product.id,
      product_name: product.name,
      quantity,
      price_usdt: unitPriceUsd(product, modifiers),
      modifiers,
    }
  })
  // Rounded after the sum, because fractions such as 0.1 + 0.2 do not add up exactly.
  const subtotal = cents(items.reduce((sum, item) => sum + item.price_usdt * item.quantity, 0))
  const { delivery_fee_usdt = 0, discount_usdt = 0 } = invoice
  // The fee of 2.48 raises the first order's total, and the discount of 1.5 lowers the second's.
  const total_usdt = cents(subtotal + delivery_fee_usdt - discount_usdt)
  // A total of 10 becomes 2451.
  const bs = cents(total_usdt * BS_PER_USD)
  // The order of the spreads matters: fields comes after the defaults, so the last entry can turn
  // completed and paid into pending and unpaid. The same items array serves both the order and its
  // invoice.
  return {
    id,
    store_id: store.id,
    invoice_number: index + 1,
    status: 'completed',
    payment_status: 'paid',
    payment_method: { source: 'storefront', bs_transfer: bs, bs },
    customer_id: null,
    ...fields,
    created_at,
    total_usdt,
    items,
    invoice: {
      id,
      store_name: store.name,
      created_at,
      type: past.type,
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

/**
 * map passes the index, so the first entry becomes espiga-order-1 with invoice number 1. An entry
 * added anywhere but at the end renumbers those after it.
 */
export const seededOrders = (): StoredOrder[] => PAST_ORDERS.map(toOrder)
