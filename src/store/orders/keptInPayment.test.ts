/*
 * Checks what is read back from an order's payment when the order itself lacks it, and how orders
 * in one list are marked because of each other. Most cases go from a bare order through `asKept`,
 * `withCorrections` or `withSameReferences` to the text that tells staff what to collect, since a
 * wrong mark would show there as money asked for twice or too much change. The rate of Fires comes
 * from the shared query cache, which the tests that depend on it fill first.
 */
import { expect, test } from 'vitest'
import { fiatQuery } from '@/core/money/fiat'
import { appQueryClient } from '@/core/net/queryClient'
import { asKept, keepInPayment, withCorrections, withSameReferences } from './keptInPayment'
import type { Order, OrderPayment } from './orderRecords'
import { owedOnReceipt, paymentsDue } from './paymentsDue'

const scheduled_for = '2027-01-02T10:00'
/**
 * Against the default total of 12, this cash leaves 8 dollars of change, which is 800 Fires at 100
 * per dollar.
 */
const CASH: OrderPayment = { source: 'storefront', cash_usdt: 20 }
/** An order from a back end that keeps only the agreed fields. */
const bare = (payment_method: object, fields?: Partial<Order>) =>
  ({
    status: 'pending',
    payment_status: 'unpaid',
    total_usdt: 12,
    payment_method,
    ...fields,
  }) as Order

const textsOf = async (order: Order) => {
  const [told] = await asKept([order])
  return paymentsDue(told!).map(({ text }) => text)
}

test('the day and the change in Fires are read back from the payment', async () => {
  const payment = keepInPayment(CASH, {
    scheduled_order: { enabled: true, scheduled_for },
    change_to_fires: { enabled: true, change_usdt: 8, change_fires: 800 },
  })
  const scheduled_order = { enabled: true, scheduled_for }
  expect(await asKept([bare(payment)])).toMatchObject([{ scheduled_order, change_fires: 800 }])
  // Without `meta` the day comes from the note: "Para el 02/01/2027, 10:00" is turned back into
  // `2027-01-02T10:00`. The note doesn't hold the change in Fires.
  const { meta: _, ...withoutMeta } = payment
  expect(await asKept([bare(withoutMeta)])).toMatchObject([{ scheduled_order }])
  // A disabled schedule and a change of 0 are answers, not gaps, so the payment must not replace
  // them.
  const known = bare(payment, { scheduled_order: { enabled: false }, change_fires: 0 })
  expect(await asKept([known]), 'a back end that knows more is right').toMatchObject([known])
  const plain = keepInPayment(CASH, {
    scheduled_order: { enabled: false },
    change_to_fires: { enabled: false },
  })
  expect((await asKept([bare(plain)]))[0]!.scheduled_order).toBeUndefined()
})

test("a buyer can't raise their change by what they write into the payment", async () => {
  appQueryClient.setQueryData(fiatQuery.queryKey, { config: { fires_per_usdt: 100 } })
  const asked = (meta: object, fields?: object) => textsOf(bare({ ...CASH, ...fields, meta }))
  expect(await asked({ change_fires: 800 })).toEqual([
    'Cobra $20,00 al entregar',
    'No des cambio: recibe 800,00 🔥',
  ])
  // An unusable amount is dropped, not taken as a choice of no change: staff still read of the 8
  // dollars.
  for (const change_fires of [0, -800, 'mucho']) {
    const [text] = await asked({ change_fires })
    expect(text).toBe('Cobra $20,00 al entregar y da $8,00 de cambio, si no lo pidió en Fuegos')
  }
  // 12 paid for 12 leaves nothing over, so the 800 Fires asked for are lowered to 0.
  expect(
    await asked({ change_fires: 800 }, { cash_usdt: 12 }),
    'an exact sum brings no change in Fires',
  ).toEqual(['Cobra $12,00 al entregar'])
  // The rate inside the payment is ignored. At 100 per dollar, 200 Fires are worth 2 dollars, so
  // 20 + 2 - 12 leaves 10.
  const [text] = await asked({ rates: { fires: 1 } }, { fires: 200 })
  expect(text).toContain('da $10,00 de cambio')
})

test('the rest beside Fires is reckoned at the platform’s rate', async () => {
  appQueryClient.setQueryData(fiatQuery.queryKey, { config: { fires_per_usdt: 100 } })
  const payment = { source: 'storefront', cash_usdt: 5, fires: 150 }
  // 150 Fires are worth 1.50, so 1.85 of the 3.35 is left, and 5 in cash brings 3.15 back.
  const [order] = await asKept([bare(payment, { total_usdt: 3.35, change_fires: 0 })])
  expect(owedOnReceipt(order!)).toBe('$1,85')
  expect(paymentsDue(order!)[0]!.text).toBe('Cobra $5,00 al entregar y da $3,15 de cambio')
})

test('an order beside the paid sale that corrects it is not collected again', () => {
  const old = bare(CASH, { invoice_number: 7 })
  const sale = (fields?: Partial<Order>) =>
    bare(
      { source: 'pos', meta: { corrects: 7 } },
      { invoice_number: 8, payment_status: 'paid', seller_username: 'sofia', ...fields },
    )
  // The sale comes first in the list, so index 1 is the old order. Only a paid sale that names a
  // seller and isn't void may stop its collection.
  const textBeside = (other: Order) => paymentsDue(withCorrections([other, old])[1]!)[0]!.text
  expect(textBeside(sale())).toContain('Ya se facturó la #8')
  expect(textBeside(sale({ payment_status: 'unpaid' }))).toContain('Cobra $20,00')
  expect(textBeside(sale({ seller_username: null }))).toContain('Cobra $20,00')
  expect(textBeside(sale({ status: 'void' }))).toContain('Cobra $20,00')
  const paid = { ...old, payment_status: 'paid' } as const
  expect(withCorrections([sale(), paid])[1]!.corrected_by).toBe(8)
  // Neither side has a number here, and two missing numbers must not match.
  const plain = sale({ payment_method: { source: 'pos' } })
  const unnumbered = withCorrections([plain, bare(CASH)])[1]!
  expect(paymentsDue(unnumbered)[0]!.text).toContain('Cobra $20,00')
})

test('orders with the same transfer are marked, except a sale and the order that it corrects', () => {
  const sent = (id: string, transfer_reference: string, fields?: Partial<Order>) =>
    bare(
      { source: 'storefront', bs_transfer: 2941.2, meta: { transfer_reference } },
      { id, invoice_number: Number(id), ...fields },
    )
  const othersOf = (orders: Order[]) =>
    withSameReferences(orders).map(({ same_reference }) => same_reference)
  // Leading zeros don't tell references apart: 004512345 and 4512345 are one transfer.
  const first = sent('1', '004512345')
  expect(othersOf([first, sent('2', '4512345'), sent('3', '998877')])).toEqual([
    [2],
    [1],
    undefined,
  ])
  expect(othersOf([first, sent('2', '4512345', { status: 'cancelled' })])[0]).toBeUndefined()
  expect(
    othersOf([sent('1', '4512'), sent('2', '4512')])[0],
    'four digits tell no transfer apart',
  ).toBeUndefined()
  // This sale carries the transfer over from the order it corrects, so the shared reference is
  // expected, but only if a seller is named.
  const correcting = {
    ...(first.payment_method as object),
    source: 'pos',
    meta: { transfer_reference: '004512345', corrects: 1 },
  }
  const sale = (seller_username?: string) =>
    bare(correcting, { id: '2', invoice_number: 2, seller_username })
  expect(othersOf([first, sale('sofia')])[0]).toBeUndefined()
  expect(othersOf([first, sale()])[0], 'only staff can correct an order').toEqual([2])
})
