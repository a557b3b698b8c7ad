/*
 * Checks what happens to CVs, letters and travellers when an order is paid, cancelled, voided or
 * corrected, by calling the routes as maria, who buys, and as teresa and admin, who act for the
 * stores. The tests share one world, where orders, documents and changes to the CV remain for the
 * tests that follow. Their order therefore matters, and several count from a number taken at their
 * start. The helpers place a standard order, set a status, or enter a correction at the till with
 * the first order voided before or after it.
 */
import { expect, test } from 'vitest'
import type { GeneratedDocument } from '@/documents/records'
import type { InboxMessage } from '@/shell/records'
import type { Order } from '@/store/orders/orderRecords'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'
import { orderIn } from '../store/sales.ts'

const { world, call } = await ownBackend()
/**
 * Spread first into each line, so that a line can override it. The empty doc_forms is needed, as
 * makeDocuments loops over it.
 */
const LINE = { quantity: 1, modifiers: [], doc_forms: [] }
/**
 * The template's other variables stay unanswered, so the letter's answers in words are just 'Luz
 * Marina'.
 */
const LETTER = {
  template_id: 'constancia-de-trabajo',
  template_name: 'Carta',
  field_values: { nombre: 'Luz Marina' },
}

/** Orders a CV and a letter together. */
const orderPapers = async () => {
  // Cash from the storefront leaves the order unpaid. Tests complete it with setStatus when they
  // need its papers made.
  const { order } = await call('maria', 'POST /store/order/create', {
    store_id: STORES.pluma.id,
    items: [
      { ...LINE, product_id: 'pluma-curriculum', cv_builder_id: 'cv-maria' },
      { ...LINE, product_id: 'pluma-constancia', doc_forms: [LETTER] },
    ],
    type: 'pickup',
    payment_method: { source: 'storefront', cash_usdt: 100 },
  })
  return order.id as string
}
const setStatus = (order: string, status: string) =>
  call('teresa', `POST /store/order/${order}/status`, { status })
/**
 * The newest letter comes first, which the tests that read index 0 rely on.
 */
const lettersOfMaria = async () => (await call('maria', 'GET /documents/my-generated')).documents

test('a cancelled order releases its own papers, and no others', async () => {
  // The awaits in the array run one after the other, so `cancelled` is the later order and the one
  // that the CV points to.
  const [kept, cancelled] = [await orderPapers(), await orderPapers()]
  expect(await lettersOfMaria()).toHaveLength(2)
  expect(world.cvs[0]).toMatchObject({ order_id: cancelled })

  await setStatus(cancelled, 'cancelled')
  // The cancelled order was never paid, so its letter is no longer listed, and the CV goes back to
  // the order before it in sold_in.
  expect(await lettersOfMaria()).toHaveLength(1)
  expect(world.cvs[0]).toMatchObject({ order_id: kept, store_id: STORES.pluma.id })

  await setStatus(kept, 'completed')
  // The answers tell the letters of two colleagues apart.
  expect(await lettersOfMaria()).toMatchObject([{ status: 'completed', answers: ['Luz Marina'] }])
  await call('teresa', `POST /store/order/${kept}/credit-note`, { reason: 'Se devolvió' })
  const { cv } = await call('maria', 'GET /cv-builder/cv/cv-maria')
  // No order is left in sold_in, so both fields are cleared.
  expect([cv.order_id, cv.store_id]).toEqual([undefined, undefined])
  // The letter was paid for, and no other order corrects the voided one, so nothing replaces it.
  expect(await lettersOfMaria(), 'a finished letter stays with its buyer').toHaveLength(1)
})

/** The till corrects an order, and voids the first one before or after that. */
async function correct(first: Order, items: object[], voided: string) {
  await call('admin', `POST /store/${first.store_id}/cash/open`, { opening_balance: {} })
  const voidIt = () =>
    call('admin', `POST /store/order/${first.id}/credit-note`, { reason: 'Error' })
  if (voided === 'before') await voidIt()
  // The till names the first order by its invoice number in meta.corrects. Items without doc_forms
  // get the empty list from LINE, which is what lets a line take over an earlier letter.
  const { order } = await call('admin', 'POST /store/order/create', {
    store_id: first.store_id,
    items: items.map((item) => ({ ...LINE, ...item })),
    type: 'dine_in',
    payment_method: {
      source: 'pos',
      cash_usdt: '1000',
      meta: { corrects: first.invoice_number },
    },
    customer_id: first.customer_id,
  })
  if (voided === 'after') await voidIt()
  return orderIn(world, order.id)
}

// The second value completes the title and is also the switch: if it isn't empty, the till names
// the remaining traveller itself.
test.each([
  ['after', ''],
  ['before', ''],
  ['after', ', but for whom it took off'],
])(
  'an order that is voided %s its correction passes on its letter and its travellers%s',
  async (voided, isTold) => {
    const [ana, eva] = ['Ana', 'Eva'].map((full_name) => ({ full_name, document_id: '' }))
    const { order: first } = await call('maria', 'POST /store/order/create', {
      store_id: STORES.brisa.id,
      items: [
        {
          ...LINE,
          product_id: 'brisa-losroques',
          quantity: 2,
          travel_booking: { seats: 2, passengers: [ana, eva], metadata: {} },
        },
        { ...LINE, product_id: 'brisa-regalo', doc_forms: [LETTER] },
      ],
      type: 'pickup',
      payment_method: { source: 'storefront', cash_usdt: 380 },
    })
    // The corrected line has quantity 1 where the first had 2, so one traveller has to go. Without
    // a booking from the till the first one, Ana, is kept; with it, Eva.
    const told = isTold ? { travel_booking: { seats: 1, passengers: [eva], metadata: {} } } : {}
    const goods = [{ product_id: 'brisa-losroques', ...told }, { product_id: 'brisa-regalo' }]
    const { id, items } = await correct(first, goods, voided)
    expect(items[0]!.travel_booking!.passengers).toEqual([isTold ? eva : ana])
    const { documents } = await call('maria', `GET /documents/order/${id}`)
    // The till entered no letter, yet the correction lists one on its own gift line, already
    // completed because the correction is paid.
    expect(documents).toMatchObject([{ order_item_id: items[1]!.id, status: 'completed' }])
    const { messages } = await call('maria', 'GET /messages')
    expect(messages.map(({ title }: InboxMessage) => title)).toContain('Tu documento está listo')
  },
)

test.each(['after', 'before'])(
  'a paid letter that the till corrects replaces the first one, if that is voided %s it; other letters stay',
  async (voided) => {
    // Letters from earlier tests are still listed, so the counts below are relative to this
    // number.
    const before = (await lettersOfMaria()).length
    const first = orderIn(world, await orderPapers())
    await setStatus(first.id, 'completed')
    const letter = { product_id: 'pluma-constancia' }
    const second = await correct(first, [{ ...letter, doc_forms: [LETTER] }], voided)
    const invoices = async () =>
      (await lettersOfMaria()).map((one: GeneratedDocument) => one.order_invoice_number)
    // Two letters were made for this purchase, but the list grows by one, as the second order's
    // letter replaces the first.
    expect(await invoices()).toHaveLength(before + 1)
    expect((await invoices())[0]).toBe(second.invoice_number)
    const { messages } = await call('maria', 'GET /messages')
    const told = messages.find(({ message_type }: InboxMessage) => message_type === 'documento')
    // Documents are kept newest first, so index 0 is the correction's letter, not the one it
    // replaced.
    expect(told.metadata.pdf_url).toContain(world.documents[0]!.id)

    // A letter stays when its order is corrected for another reason, and so does a colleague's.
    const third = await correct(second, [letter], voided)
    // The third order came without a letter of its own, so nothing takes the place of the second
    // order's.
    expect((await invoices())[0]).toBe(second.invoice_number)
    const fourth = await correct(third, [letter, { ...letter, doc_forms: [LETTER] }], voided)
    // One line carries on the old letter and the other brings a new one, so both are listed.
    expect(await invoices()).toHaveLength(before + 2)
    await correct(fourth, [{ ...letter, doc_forms: [LETTER] }], voided)
    // The only line has its own letter, which replaces both earlier ones: isReplaced follows the
    // chain of corrections from the second order through the third and fourth to this one.
    expect(await invoices()).toHaveLength(before + 1)
  },
)

test.each(['after', 'before'])(
  'when an order is voided %s its correction, its CV is on the invoice that was paid',
  async (voided) => {
    const first = orderIn(world, await orderPapers())
    // The till gives neither a cv_builder_id nor the same quantity, and the CV still has to move
    // to the correction.
    const goods = [{ product_id: 'pluma-curriculum', quantity: 2 }]
    const { id, invoice_number } = await correct(first, goods, voided)
    const invoice = `GET /store/order/${STORES.pluma.id}/invoice/${invoice_number}`
    expect((await call('teresa', invoice)).order.customer_cv?.pdf_url).toBeTruthy()
    expect(world.cvs[0]).toMatchObject({ order_id: id, status: 'active' })
  },
)

test('travellers and letters that were entered one by one stay with their own lines in a correction', async () => {
  const names = ['Ana', 'Eva']
  const trips = names.map((full_name) => ({
    ...LINE,
    product_id: 'brisa-losroques',
    travel_booking: { seats: 1, passengers: [{ full_name, document_id: '' }], metadata: {} },
  }))
  const gifts = names.map((name) => ({
    ...LINE,
    product_id: 'brisa-regalo',
    doc_forms: [{ ...LETTER, field_values: { name } }],
  }))
  const { order: first } = await call('maria', 'POST /store/order/create', {
    store_id: STORES.brisa.id,
    items: [...trips, ...gifts],
    type: 'pickup',
    payment_method: { source: 'storefront', cash_usdt: 1000 },
  })
  // Only the product ids remain, so nothing but their position tells the two trips, or the two
  // gifts, apart.
  const goods = [...trips, ...gifts].map(({ product_id }) => ({ product_id }))
  const { items } = await correct(first, goods, 'after')
  // A trip's names are read from its booking. A gift has no booking, so its name comes from the
  // documents that belong to that line.
  const entered = items.map(
    ({ id, travel_booking }) =>
      travel_booking?.passengers.map(({ full_name }) => full_name) ??
      world.documents.flatMap(({ order_item_id, answers }) =>
        order_item_id === id ? answers.name : [],
      ),
  )
  expect(entered).toEqual([['Ana'], ['Eva'], ['Ana'], ['Eva']])
})

test("changes to a CV appear in its owner's file and on their invoices", async () => {
  const path = '/cv-builder/cv/cv-maria'
  // Selecting the CV also prints it, so there is an address to compare with after the edit.
  await call('maria', 'POST /cv-builder/selected-for-invoice', { cv_id: 'cv-maria' })
  const { cv } = await call('maria', `GET ${path}`)
  // Two saves must not have the same time.
  await new Promise((go) => setTimeout(go, 2))
  // Autosave replaces cv_data as a whole, so the unchanged parts have to be sent along with the
  // new phone number.
  const cv_data = { ...cv.cv_data, personal: { ...cv.cv_data.personal, phone: '0412-5550199' } }
  await call('maria', `POST ${path}/autosave`, { cv_data })
  const [listed] = (await call('maria', 'GET /cv-builder/my-active-cvs')).cvs
  expect(listed.pdf_url).not.toBe(cv.pdf_url)
  expect(world.cvs[0]!.files![listed.pdf_url]!.cv_data).toEqual(cv_data)
  const order = world.orders.find(({ customer_id }) => customer_id === world.cvs[0]!.user_id)!
  const invoice = `GET /store/order/${order.store_id}/invoice/${order.invoice_number}`
  expect((await call('maria', invoice)).order.customer_cv.pdf_url).toBe(listed.pdf_url)
})

test('a CV that was deleted after ordering it is still made once the order is paid', async () => {
  const id = await orderPapers()
  // From here on maria's requests no longer find this CV, so tests that edit or select it must
  // come earlier.
  await call('maria', 'DELETE /cv-builder/cv/cv-maria')
  // The CV is hidden from its owner but still in world.cvs, because an order has sold it.
  expect((await call('maria', 'GET /cv-builder/my-cvs')).cvs).toEqual([])
  await setStatus(id, 'completed')
  const { invoice_number } = orderIn(world, id)
  const invoice = `GET /store/order/${STORES.pluma.id}/invoice/${invoice_number}`
  expect((await call('teresa', invoice)).order.customer_cv?.pdf_url).toBeTruthy()
})

test('a buyer who pays in Fires gets one message at once that the letter is ready', async () => {
  // Counts the messages of all users and earlier tests, so only the difference says anything.
  const lettersTold = () =>
    world.inboxMessages.filter(({ title }) => title === 'Tu documento está listo').length
  const before = lettersTold()
  const { order } = await call('maria', 'POST /store/order/create', {
    store_id: STORES.pluma.id,
    items: [{ ...LINE, product_id: 'pluma-constancia', doc_forms: [LETTER] }],
    type: 'pickup',
    payment_method: { source: 'storefront', fires: 100 },
  })
  // Fires settle the order within the request, so the message is there before any status is set.
  expect(lettersTold()).toBe(before + 1)
  await setStatus(order.id, 'completed')
  // Completing an order that is already paid must not announce the letter again.
  expect(lettersTold()).toBe(before + 1)
})
