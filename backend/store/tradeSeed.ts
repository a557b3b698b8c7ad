import type { Invoice } from '@/store/orders/orderRecords'
import type { PaymentMethodId } from '@/store/records'
import { DAY_MS, startOf, storeDayOf } from '../server/storeDays.ts'
import type { StoredOrder } from './storedOrder.ts'

type Line = [product: string, quantity: number, ...options: string[]]

export interface PastOrder extends Partial<Omit<StoredOrder, 'invoice'>> {
  /** When it was placed, in ms. */
  at: number
  type: StoredOrder['type']
  lines: Line[]
  seller?: 'sofia' | 'luis'
  paidBy?: PaymentMethodId
  invoice: Omit<Invoice, 'id'>
}

export const DAYS_OF_TRADE = 40
const HOUR_MS = 3_600_000

/** When the bakery's cash box was open on a day. Today's shift lasts until now, at any hour. */
export function shiftOf(daysAgo: number): { from: number; to: number } {
  const now = Date.now()
  const midnight = Date.parse(startOf(storeDayOf(now - daysAgo * DAY_MS)))
  return daysAgo > 0
    ? { from: midnight + 7 * HOUR_MS, to: midnight + 19 * HOUR_MS }
    : { from: Math.max(midnight, now - 5 * HOUR_MS), to: now }
}

export function duringShift(daysAgo: number, share: number): number {
  const { from, to } = shiftOf(daysAgo)
  return from + (to - from) * share
}

/** A moment about this number of minutes ago, but always within today's shift. */
export const lately = (minutes: number) => duringShift(0, 1 - minutes / 300)

const BASKETS: Line[] = [
  ['cachito', 2],
  ['cachito', 3, 'Extra queso'],
  ['canilla', 4],
  ['panjamon', 1],
  ['desayuno', 1, 'Café marrón'],
  ['desayuno', 2, 'Jugo de parchita', 'Aguacate'],
  ['empanada', 3, 'Carne'],
  ['pastelito', 2],
  ['queso', 1],
  ['golfeado', 4],
  ['tresleches', 1],
  ['quesillo', 2],
  ['cafe', 2, 'Grande'],
  ['parchita', 1],
  ['malta', 2],
]
const CUSTOMERS = [
  { name: 'José Luna', ci: 'V-14.220.118' },
  { name: 'Ana Rivas', ci: 'V-20.774.530' },
  { name: 'Carla Soto', ci: 'V-17.903.462' },
  { name: 'Pedro Mata', ci: 'V-9.881.207' },
  { name: 'Daniela Ortiz', ci: 'V-25.316.940' },
  { name: 'Ramón Guédez', ci: 'V-11.642.385' },
]
const STREETS = ['Av. Libertador, El Rosal', 'Calle Élice, Chacao', '4.ª transversal de Altamira']

/** Random numbers that are the same at every start, so that tests can rely on the seed. */
function dice() {
  let state = 7
  const roll = (sides: number) => (state = (state * 48_271) % 2_147_483_647) % sides
  return { roll, pick: <T>(choices: readonly T[]) => choices[roll(choices.length)]! }
}

/** The bakery's orders of the last weeks and of today, oldest first: its reports are made of them. */
export function everydayOrders(): PastOrder[] {
  const { roll, pick } = dice()
  const orderAt = (at: number): PastOrder => {
    const type = pick(['dine_in', 'dine_in', 'pickup', 'pickup', 'delivery'] as const)
    const lines = [...new Set(Array.from({ length: 1 + roll(3) }, () => pick(BASKETS)))]
    const status = roll(14) === 0 ? 'cancelled' : 'completed'
    const sold = { at, type, lines, status } as const
    const customer = pick(CUSTOMERS)
    if (type === 'dine_in') {
      return {
        ...sold,
        seller: pick(['sofia', 'sofia', 'luis'] as const),
        paidBy: pick(['bs_pos', 'bs_pos', 'bs_cash', 'cash_usdt'] as const),
        invoice: { table_number: `Mesa ${1 + roll(6)}`, customer: roll(2) ? customer : null },
      }
    }
    const delivery = { delivery_info: { address: pick(STREETS) }, delivery_fee_usdt: 2.2 }
    return {
      ...sold,
      paidBy: pick(['bs_transfer', 'bs_transfer', 'cash_usdt', 'fires'] as const),
      invoice: { customer, ...(type === 'delivery' && delivery) },
    }
  }
  return Array.from({ length: DAYS_OF_TRADE }, (_, day) => {
    const count = 5 + roll(7)
    return Array.from({ length: count }, (_unused, place) =>
      orderAt(duringShift(DAYS_OF_TRADE - 1 - day, (0.85 * (place + roll(90) / 100)) / count)),
    )
  }).flat()
}
