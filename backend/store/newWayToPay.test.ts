// oxlint-disable no-restricted-imports -- one payment is followed through every room that counts it
import { expect, test, vi } from 'vitest'
import { counterCharge } from '@/pos/checkout/charge'
import { paymentOf } from '@/pos/checkout/payment'
import { lineOf } from '@/pos/sale/cart'
import { newSale } from '@/pos/sale/sale'
import type { PaymentMethod } from '@/store/money/paymentMethods'
import { knownRatesOf, withStandIns } from '@/store/money/rates'
import { paymentsDue } from '@/store/orders/paymentsDue'
import type { PaymentMethodId, Store } from '@/store/records'
import {
  exportSalesReportDetailPdf,
  exportSalesReportSummaryPdf,
} from '@/store_finance/files/salesReportPdf'
import { EMPTY_DETAILS, EMPTY_PAYMENT } from '@/storefront/checkout/emptyPayment'
import { type Checkout, toOrderRequest } from '@/storefront/checkout/orderRequest'
import { paymentFigures } from '@/storefront/checkout/payment'
import { PICKUP } from '@/storefront/checkout/places'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'

const ZELLE = 'zelle' as PaymentMethodId

// Vitest lifts this call above the imports and above `ZELLE`, which has no value yet when the
// factory runs. That is why the id is written out again inside.
vi.mock(import('@/store/money/paymentMethods'), async (original) => {
  const table = await original()
  // The entry is pushed into the real array, not into a copy, so that code inside the original
  // module which reads the same array finds it too.
  const methods = table.PAYMENT_METHODS as PaymentMethod[]
  // The three wordings differ so that the checks can tell them apart: `label` is printed in the
  // summary, `report.lead` beside an order's amount in the detail, and `report.label` in the
  // detail's totals.
  methods.push({
    id: 'zelle' as PaymentMethodId,
    label: 'Zelle',
    currency: 'usdt',
    comesWith: 'acceptance',
    proof: 'transfer_reference',
    report: { lead: 'Zelle $', label: 'Zelle (USD)' },
  })
  return table
})

/** The rows of every table that was printed into a PDF. */
const printed = vi.hoisted((): unknown[] => [])
// Stands in for the PDF writer and keeps only the table rows, so the reports can be checked as
// data. `printed` comes from `vi.hoisted`, as this call is lifted to the top as well.
vi.mock('@/core/files/pdf', () => {
  const pdf = {
    internal: { pageSize: { getWidth: () => 210 } },
    // Returns the document itself, so that calls can be chained.
    setFillColor: () => pdf,
    rect: () => pdf,
    put: () => undefined,
    putTable({ body }: { body: unknown[] }) {
      printed.push(...body)
      return 50
    },
    onEveryPage: () => undefined,
    save: () => undefined,
  }
  return { createPdf: async () => pdf }
})

const { world, call } = await ownBackend()
const { id: store_id } = STORES.espiga
const rates = withStandIns(knownRatesOf(world.fiat))
const store = { id: store_id, name: 'La Espiga' } as Store
/**
 * The price gives round totals: 15 loaves cost 12 and 10 cost 8. The backend charges its own price
 * for this id, so the two must agree.
 */
const bread = { id: 'espiga-canilla', name: 'Pan canilla', price_usdt: 0.8 }

// The steps build on each other: 12 at the till and 8 in the shop must both be paid before the
// closing and the reports can show 20.
test('a new way to pay takes its row, and is counted by till, shop, closing, reports and PDF', async () => {
  const sale = newSale('')
  sale.cart = [lineOf(bread, { quantity: 15 })]
  sale.payments = { ...sale.payments, [ZELLE]: '12' }
  const terms = { rates, allowsFires: false }
  expect(paymentOf(sale, terms)).toMatchObject({ paid: 12, isComplete: true })
  const sold = await call(
    'sofia',
    'POST /store/order/create',
    counterCharge(store_id, sale, terms).order,
  )
  expect(sold.order).toMatchObject({ payment_status: 'paid', total_usdt: 12 })

  // What a buyer would fill in at the checkout: amounts are typed text, and the reference must
  // come back in the store's reminder below.
  const data = {
    ...EMPTY_PAYMENT,
    lines: [{ id: 1, method: ZELLE }],
    amounts: { [ZELLE]: '8' },
    transferReference: '0042',
  }
  const figures = paymentFigures(data, { total: 8, rates, cap: 0 })
  expect(figures.isComplete).toBe(true)
  const order = toOrderRequest({
    store,
    basket: { place: PICKUP, items: [{ product: bread, quantity: 10, modifiers: [] }] },
    payment: { data, figures, rates },
    details: EMPTY_DETAILS,
    customerId: null,
  } as unknown as Checkout)
  const { order: ordered } = await call('maria', 'POST /store/order/create', order)
  expect(paymentsDue(ordered)).toEqual([
    { comesWith: 'acceptance', text: 'Revisa el pago de $8,00, ref. 0042' },
  ])
  // The method's money comes with acceptance, so confirming the order is what marks it as paid.
  await call('sofia', `POST /store/order/${ordered.id}/status`, { status: 'confirmed' })
  // The last order is Maria's, as nothing has been placed since.
  expect(world.orders.at(-1)!.payment_status).toBe('paid')

  const { session } = await call('luis', `POST /store/${store_id}/cash/close`, {})
  expect(session.payment_breakdown).toMatchObject({ [ZELLE]: 20 })

  const range = { from: '', to: '' }
  const { by_payment_method } = await call('luis', `GET /store/${store_id}/economy/summary`)
  // Other methods are filtered out, so that the total row is Zelle's 20 alone.
  await exportSalesReportSummaryPdf(store, range, {
    by_payment_method: by_payment_method.filter((row: { method: string }) => row.method === ZELLE),
  })
  expect(printed).toContainEqual(['Zelle', '$20,00 USD'])
  // Must be checked before the detail report is printed, which adds its own rows to the same list.
  expect(printed.at(-1)).toMatchObject([
    { content: 'Total recaudado (USD)' },
    { content: '$20,00 USD' },
  ])

  const { orders } = await call('luis', `GET /store/${store_id}/economy/orders-for-report`)
  await exportSalesReportDetailPdf(store, range, orders)
  // The other columns of the order's row don't matter here. This amount has a decimal point, while
  // the totals have a comma.
  expect(printed).toContainEqual(expect.arrayContaining(['Zelle $12.00']))
  expect(printed).toContainEqual(['Zelle (USD)', '$20,00 USD'])
})
