/*
 * Runs sales, corrections and voids through the backend's routes, then reads from the store's
 * account what each member of staff is owed. Amounts are in Fires, 100 to the dollar here. A
 * typical test sells with `sell`, may pay the staff out with `payStaff`, sells again with
 * `meta.corrects` and voids the first order with `undo`. The order of these steps is what most
 * cases are about, since a share already paid out must count towards later corrections.
 */
import { beforeEach, expect, test } from 'vitest'
import type { OrderPayment } from '@/store/orders/orderRecords'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'

const { world, call } = await ownBackend()
const STORE = `/store/${STORES.brisa.id}`
/**
 * Looked up at each use, so that no test reads from an account object that it kept from before.
 */
const account = () => world.storeAccounts[STORES.brisa.id]!

beforeEach(async () => {
  const store = world.stores.find(({ id }) => id === STORES.brisa.id)!
  // A massage of $25 earns a seller 50%, $12.50 or 1250 Fires, and anybody without a rate of their
  // own 10%, $2.50 or 250 Fires.
  store.settings = { seller_commissions: { default: 10, by_role: { seller: 50 } } }
  // The wallet has to cover the payouts: the seeded 1200 Fires would be too few for even one share
  // of 1250.
  account().balance = 50_000
  await call('daniela', `POST ${STORE}/cash/open`, {})
})

/**
 * Counts on through all tests and is never set back, so each hold has its own id and its own hour.
 * The first starts 25 hours from now, the next 26.
 */
let hours = 0
/** Sells a massage of $25 by each attendant, an hour apart. */
async function sell(who: PersonName, payment: OrderPayment, ...attendants: string[]) {
  const holds: string[] = []
  for (const staff_id of attendants) {
    const id = `hora-${++hours}`
    const start = Date.now() + (24 + hours) * 3_600_000
    // Put straight into the world, without a booking request; `Infinity` keeps the hold from
    // running out.
    world.appointments.push({
      id,
      staff_id,
      service_product_id: 'brisa-masaje',
      start_at: new Date(start).toISOString(),
      end_at: new Date(start + 3_600_000).toISOString(),
      held_until: Infinity,
    })
    holds.push(id)
  }
  const lineOf = (hold_id?: string) => ({
    product_id: 'brisa-masaje',
    quantity: 1,
    modifiers: [],
    doc_forms: [],
    // In a sale by QR, the till books the appointments only when it confirms it.
    appointment: hold_id && payment.source !== 'pos_qr' ? { hold_id } : undefined,
  })
  // Without attendants there is still one line, but it has no appointment, so the share falls to
  // the seller of the order.
  const { order } = await call(who, 'POST /store/order/create', {
    store_id: STORES.brisa.id,
    items: holds.length > 0 ? holds.map(lineOf) : [lineOf()],
    type: 'pickup',
    payment_method: payment,
  })
  if (holds.length > 0) {
    const confirmation = { hold_ids: holds, order_id: order.id }
    await call(who, `POST ${STORE}/appointments/confirm`, confirmation)
  }
  return order
}

const undo = (id: string) =>
  call('daniela', `POST /store/order/${id}/credit-note`, { reason: 'Prueba' })
const payStaff = () => call('daniela', `POST ${STORE}/wallet/pay-seller-commissions`, {})

test.each<[string, PersonName, OrderPayment, string[], Record<string, number>]>([
  ['at the till', 'daniela', { source: 'pos', cash_usdt: 25 }, ['patricia'], { patricia: 1250 }],
  ['online', 'valeria', { source: 'storefront', cash_usdt: 25 }, ['patricia'], { patricia: 1250 }],
  ['by QR', 'daniela', { source: 'pos_qr' }, ['patricia'], { patricia: 1250 }],
  ['without an hour', 'daniela', { source: 'pos', cash_usdt: 25 }, [], { daniela: 250 }],
  [
    'with two people',
    'daniela',
    { source: 'pos', cash_usdt: 50 },
    ['patricia', 'daniela'],
    { daniela: 250, patricia: 1250 },
  ],
  [
    'online with two people',
    'valeria',
    { source: 'storefront', cash_usdt: 50 },
    ['patricia', 'daniela'],
    { daniela: 250, patricia: 1250 },
  ],
])(
  'for a service sold %s, the person who gives it earns the share',
  async (_, who, payment, staff, shares) => {
    const order = await sell(who, payment, ...staff)
    // The sale by QR is unpaid until its bill is started and settled; 2500 Fires are its $25.
    if (payment.source === 'pos_qr') {
      const bill = { order_id: order.id, total_fires: 2500 }
      const { qr_session_id } = await call('daniela', 'POST /store/order/qr/start', bill)
      await call('daniela', `POST /local/qr/${qr_session_id}/paid`)
    }
    if (payment.source === 'storefront') {
      await call('daniela', `POST /store/order/${order.id}/status`, { status: 'completed' })
    }
    const owed = Object.entries(shares).map(([name, fires]) => [
      PEOPLE[name as PersonName].id,
      fires,
    ])
    // Compares the whole record, so a cashier who wrongly got an entry beside the attendant would
    // fail the test too.
    expect(account().owedToSellers).toEqual(Object.fromEntries(owed))
  },
)

test.each<[string, PersonName, string[]]>([
  ['gave', 'daniela', ['patricia']],
  ['sold', 'patricia', []],
])(
  'somebody who %s a service is paid once, also when a colleague corrects its invoice',
  async (_, who, staff) => {
    const first = await sell(who, { source: 'pos', cash_usdt: 25 }, ...staff)
    const meta = { corrects: first.invoice_number }
    await payStaff()
    const second = await sell('daniela', { source: 'pos', cash_usdt: 25, meta })
    // The payout has cleared the first share. Until the first invoice is voided, the correction
    // counts for the colleague who rang it up.
    expect(account().owedToSellers).toEqual({ [PEOPLE.daniela.id]: 250 })
    await undo(first.id)
    // The void passes the correction's share to the first earner: the colleague's 250 are taken
    // back, and the 1250 already paid out aren't due again.
    expect(Object.values(account().owedToSellers)).toEqual([0, 0])
    await undo(second.id)
    expect(Object.values(account().owedToSellers)).toEqual([0, 0])
  },
)

test("a correction uses the staff's percentages of the day of the first invoice", async () => {
  const store = world.stores.find(({ id }) => id === STORES.brisa.id)!
  const first = await sell('patricia', { source: 'pos', cash_usdt: 25 }, 'patricia')
  // Replaces the rates by role as well. At 1% the correction would earn only 25 Fires, so the 1250
  // below can only come from the 50% of the first invoice.
  store.settings!.seller_commissions = { default: 1 }
  const meta = { corrects: first.invoice_number }
  await sell('daniela', { source: 'pos', cash_usdt: 25, meta }, 'patricia')
  await undo(first.id)
  expect(account().owedToSellers[PEOPLE.patricia.id]).toBe(1250)
})

test('somebody who has left the store keeps their share of a sale that is corrected', async () => {
  const { id, invoice_number: corrects } = await sell('patricia', { source: 'pos', cash_usdt: 25 })
  const job = world.staff.find(({ id: staffId }) => staffId === 'patricia')!
  job.is_active = false
  await sell('daniela', { source: 'pos', cash_usdt: 25, meta: { corrects } })
  await undo(id)
  // Put back before the expectation, which would end the test if it failed; `beforeEach` doesn't
  // restore jobs.
  job.is_active = true
  expect(account().owedToSellers[PEOPLE.patricia.id]).toBe(1250)
})

test("staff already paid for an invoice aren't paid again when it is voided first and corrected later", async () => {
  const first = await sell('patricia', { source: 'pos', cash_usdt: 25 })
  await payStaff()
  await undo(first.id)
  const meta = { corrects: first.invoice_number }
  await sell('daniela', { source: 'pos', cash_usdt: 25, meta })
  // The void leaves 1250 Fires noted as kept by the earner, and they cancel the 1250 that the
  // correction charges. The colleague's entry is there too, at 0.
  expect(Object.values(account().owedToSellers)).toEqual([0, 0])
})

test('a piece that is returned and then kept after all earns the staff no second share', async () => {
  const pay = { source: 'pos', cash_usdt: 50 } as const
  const replace = async (before: { id: string; invoice_number: number }, massages: number) => {
    const meta = { corrects: before.invoice_number }
    const next = await sell(
      'daniela',
      { ...pay, meta },
      ...Array<string>(massages).fill('patricia'),
    )
    // Voided only after its correction is sold, so for a moment both sales count.
    await undo(before.id)
    return next
  }
  const whole = await sell('patricia', pay, 'patricia', 'patricia')
  await payStaff()
  // 2500 Fires were paid out for two massages. The correction to one leaves 1250 of them noted as
  // kept on the first order; the correction back to two charges 2500, less those 1250, and voiding
  // the one before takes off the other 1250.
  await replace(await replace(whole, 1), 2)
  expect(account().owedToSellers).toEqual({ [PEOPLE.patricia.id]: 0 })
})

test('a share that was paid out stays a cost when its sale is voided', async () => {
  const { id } = await sell('daniela', { source: 'pos', cash_usdt: 25 }, 'patricia')
  const cost = async () =>
    (await call('daniela', `GET ${STORE}/economy/summary`)).kpis.seller_commission_usdt
  // Read while the share is still only owed, so the check covers the payout as well as the void.
  const before = await cost()
  await payStaff()
  await undo(id)
  expect(await cost()).toBe(before)
})

test("only staff who may open the wallet read each person's pay", async () => {
  // Set by hand, with the smaller sum first: the description below lists the larger one first.
  account().owedToSellers = { [PEOPLE.daniela.id]: 400, [PEOPLE.patricia.id]: 1650.5 }
  expect(await payStaff()).toEqual({ seller_commissions_paid: 2050.5 })
  // New movements go to the front of the list, so a limit of 1 gives the payout just made.
  const read = async (who: PersonName) =>
    (await call(who, `GET ${STORE}/wallet?limit=1`)).transactions[0].metadata.description
  expect(await read('daniela')).toBe(
    'Comisiones del personal: Patricia León 1.650,5, Daniela Rojas 400',
  )
  expect(await read('patricia')).toBe('Comisiones del personal')
})
