/*
 * Builds one store's sample suppliers, its purchases from them, and a fixed invoice reading.
 * Purchases refer to suppliers by the short keys of one table, and both sides put the same prefix
 * before a key, so the links hold without a lookup. Dates count back from the moment of the call,
 * so the sample data keeps the same age whenever it is built.
 */
import type { PurchasedItem, PurchaseOcrResult } from '@/store/stock/purchaseRecords'
import { cents } from '../server/money.ts'
import { STORES } from '../server/people.ts'
import { DAY_MS, storeDayOf } from '../server/storeDays.ts'
import type { StoredPurchase } from './purchases.ts'
import type { StoredSupplier } from './suppliers.ts'

const store_id = STORES.espiga.id

/**
 * `as const` keeps each key as a literal type, so `purchase` accepts just these keys and a
 * misspelt supplier fails to compile.
 */
const SUPPLIERS = [
  ['molinos', 'Molinos del Centro', 'J307915248', 'Elena Paredes', '0414-5550142'],
  ['lacteos', 'Lácteos La Pradera', 'J412038865', 'Ramón Ugarte', '0424-5550177'],
  ['bebidas', 'Distribuidora El Ávila', 'V128840317', null, '0212-5550119'],
] as const

export const seedSuppliers = (): StoredSupplier[] =>
  SUPPLIERS.map(([id, name, tax_id, contact_name, phone]) => ({
    id: `supplier-${id}`,
    store_id,
    name,
    tax_id,
    contact_name,
    phone,
  }))

const ingredient = (id: string, ingredient_name: string, ingredient_unit: string) => ({
  ingredient_id: `ing-${id}`,
  ingredient_name,
  ingredient_unit,
})
const FLOUR = ingredient('harina', 'Harina de trigo', 'kg')
const HAM = ingredient('jamon', 'Jamón ahumado', 'kg')
const MILK = ingredient('leche', 'Leche entera', 'L')
const MALT = { product_id: 'espiga-malta', product_name: 'Malta' }
const CHEESE = { product_id: 'espiga-queso', product_name: 'Queso guayanés' }

/**
 * No purchase total is stored, only line totals rounded to cents. For 004518 the lines give 48 +
 * 85 + 58 = 191, so the payment of 120 leaves 71 owed.
 */
function purchase(
  invoice_number: string,
  supplier: (typeof SUPPLIERS)[number][0],
  daysAgo: number,
  lines: [what: Partial<PurchasedItem>, quantity: number, cost: number][],
  paid: number,
): StoredPurchase {
  // The ids of the purchase, its items and its payment all derive from the invoice number, so no
  // two seeded purchases may share one.
  const id = `purchase-${invoice_number}`
  const created_at = new Date(Date.now() - daysAgo * DAY_MS).toISOString()
  // The payment is in dollars already, so both amounts are equal and the rate is 1.
  const amounts = { amount_original: paid, amount_usdt: paid, exchange_rate: 1 }
  return {
    id,
    store_id,
    supplier_id: `supplier-${supplier}`,
    invoice_number,
    invoice_date: storeDayOf(created_at),
    created_at,
    items: lines.map(([what, quantity, cost], place) => ({
      ...what,
      id: `${id}-${place}`,
      quantity,
      unit_cost_usdt: cost,
      total_cost_usdt: cents(quantity * cost),
    })),
    payments: [
      { id: `${id}-paid`, method: 'cash_usdt', currency: 'usdt', paid_at: created_at, ...amounts },
    ],
  }
}

/** Purchases whose goods are already in the seeded stock. The newest isn't fully paid. */
export const seedPurchases = (): StoredPurchase[] => [
  purchase(
    '004518',
    'lacteos',
    2,
    [
      [MILK, 30, 1.6],
      [HAM, 10, 8.5],
      [CHEESE, 20, 2.9],
    ],
    120,
  ),
  purchase('020931', 'bebidas', 6, [[MALT, 48, 0.65]], 31.2),
  purchase('001207', 'molinos', 12, [[FLOUR, 100, 1.1]], 110),
  purchase(
    '004377',
    'lacteos',
    24,
    [
      [MILK, 20, 1.5],
      [MALT, 24, 0.75],
    ],
    48,
  ),
]

/** The text that is "read" from any photo of an invoice. */
export const cannedReading = (): PurchaseOcrResult => ({
  invoice_number: '001342',
  invoice_date: storeDayOf(Date.now()),
  notes: 'Leída de la foto',
  supplier_tax_id: 'J-30791524-8',
  items: [
    { description: 'Harina de trigo', quantity: 50, unit: 'kg', unit_price_ves: 269.61 },
    {
      description: 'Galletas de avena',
      quantity: 24,
      unit_price_ves: 122.55,
      tax_rate_percent: 16,
    },
  ],
})
