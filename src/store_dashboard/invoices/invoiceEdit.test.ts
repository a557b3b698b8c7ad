/*
 * Checks the pure functions behind the invoice form: merging an edit, finding a wrong amount,
 * counting earlier parts, naming the change and giving way to a colleague's amounts. The orders
 * hold only the fields that a case needs, hence the casts.
 */
import { expect, test } from 'vitest'
import type { Order } from '@/store/orders/orderRecords'
import {
  amountError,
  changeIn,
  editFormOf,
  type InvoiceEditForm,
  partsIn,
  toInvoiceEdit,
  withoutChanged,
} from './invoiceEdit'

/**
 * Starts from the texts that the form would show for the order and lays the typed ones over them,
 * as a user does.
 */
const edit = (order: object, typed: Partial<InvoiceEditForm> = {}) =>
  toInvoiceEdit(order as Order, { ...editFormOf(order as Order), ...typed })

test('an edit changes only what was typed, and keeps what the form does not show', () => {
  const order = {
    notes: 'Sin sal',
    customer_id: 'maria',
    payment_method: {
      source: 'storefront',
      cash_usdt: 5,
      bs_transfer: 900,
      reference: '4411',
      meta: { transfer_reference: '77', usdt_tron_hash: 'abc' },
    },
    delivery_info: { address: 'Chacao', coords: { lat: 10, lng: -66 } },
  }
  const emptied = { notes: '', customer_id: '', source: '', cash_usdt: '', reference: '' }
  // An emptied amount disappears from the payment, while a typed `0` is stored as 0. An emptied
  // `source` falls back to the stored one, unlike `reference`, which becomes null. The coordinates
  // and the transfer reference aren't in the form and must survive.
  expect(edit(order, { ...emptied, fires: '0', bs: '12.5', delivery_address: '' })).toEqual({
    notes: '',
    table_number: '',
    customer_id: null,
    payment_method: {
      source: 'storefront',
      bs_transfer: 900,
      bs: 12.5,
      fires: 0,
      reference: null,
      notes: null,
      meta: { transfer_reference: '77', usdt_tron_hash: 'abc' },
    },
    delivery_info: { address: null, driver_id: null, coords: { lat: 10, lng: -66 } },
  })
})

test('a payment stored as a plain text stays until a payment field is filled', () => {
  const order = { payment_method: 'mercantil_red' }
  expect(edit(order, { notes: 'Revisado' }).payment_method).toBe('mercantil_red')
  expect(edit(order, { bs: '10' }).payment_method).toMatchObject({ bs: 10, source: null })
})

test('the first wrong amount gets the error', () => {
  // 0 is valid, and `bs_pos` fails by its minus sign. `fires` is wrong, too, but the search stops
  // at the first.
  const order = { payment_method: { cash_usdt: 0, bs_pos: -4, fires: 'x' } }
  expect(amountError(editFormOf(order as unknown as Order))).toEqual({
    bs_pos: 'Monto inválido en bs_pos',
  })
})

test.each([
  ['cash that is announced beside a transfer', 100, 0],
  ['cash that came beside it', 50, 70],
])('the next part is added to what has come: %s', (_, cash_usdt, parts) => {
  // 5000 Bs at 250 are 20 dollars. With 100 in cash the total of 120 is covered, so the cash is
  // only announced and nothing counts as come; with 50 the sum is 70 and 50 are still owed.
  const order = {
    status: 'confirmed',
    payment_status: 'unpaid',
    total_usdt: 120,
    rates: { bs: 250, fires: 100 },
    payment_method: { source: 'storefront', cash_usdt, bs_transfer: 5000, bs: 5000 },
  }
  expect(partsIn(order as unknown as Order)).toBe(parts)
})

test.each([
  ['a transfer that pays another invoice, too', { bs: '7009.86' }, 15.44],
  ['a part in cash, which is in the sum', { bs: '3088.26', bs_cash: '1000' }, 0],
  ['by the rate of a later day', { bs: '3150' }, 0],
  ['a larger note', { cash_usdt: '20' }, 7.4],
])('%s: the change is named', (_, typed, change) => {
  // This order's own rate is 3088.26 / 12.6 = 245.1, so today's 250 counts as the higher one.
  // 7009.86 / 250 is 28.04, which is 15.44 above the price; 3150 / 250 is just 12.6.
  const order = { total_usdt: 12.6, total_bsv: 3088.26, payment_method: {} } as unknown as Order
  const today = { bs: 250, fires: 100 }
  expect(changeIn(order, { ...editFormOf(order), ...typed }, today)).toBe(change)
})

test('a part entered by a colleague replaces only its own typed amount', () => {
  // `bs` goes from missing to 0, which is no change, while the cash goes from nothing to 1.
  const [before, now] = [{}, { bs: 0, cash_usdt: 1 }].map(
    (payment_method) => ({ payment_method }) as unknown as Order,
  )
  expect(withoutChanged({ bs: '514.71', cash_usdt: '2' }, before!, now!)).toEqual({ bs: '514.71' })
})
