/*
 * Checks, with HTTP replaced by a mock, that `orderQueries.sale` fills in an invoice's missing
 * payment from the order history.
 */
import { expect, test, vi } from 'vitest'
import { appQueryClient } from '@/core/net/queryClient'
import { paidOf } from './orderMoney'
import { orderQueries } from './orderQueries'

/**
 * Hoisted because `vi.mock` runs before the imports, and its factory needs `get` by then.
 */
const get = vi.hoisted(() => vi.fn())
vi.mock('@/core/net/http', () => ({ http: { get }, apiPath: String.raw }))

test('an invoice without its payment gets it from the list of orders', async () => {
  const invoice = { id: 'b', created_at: '2026-12-28T14:00:00.000Z', total_usdt: 12 }
  const paid = {
    payment_method: { source: 'pos', cash_usdt: 12 },
    payment_status: 'paid',
    customer_id: 'ana',
  }
  // Both rows share one time of sale, so only the id can pick the right one. A `total` of 2 ends
  // the paging after one read.
  get.mockImplementation(async (path: string) =>
    path.endsWith('/invoice/7')
      ? { order: invoice }
      : {
          rows: [
            { ...invoice, id: 'a' },
            { ...invoice, ...paid, total_bsv: '2941.20' },
          ],
          total: 2,
        },
  )
  const sale = await appQueryClient.fetchQuery(orderQueries.sale('s', 7))
  expect(sale).toMatchObject({ ...invoice, ...paid, total_bsv: '2941.20' })
  expect(paidOf(sale!)).toBe(12)
  expect(get.mock.lastCall![1].params).toMatchObject({
    from: '2026-12-28T13:59:59.000Z',
    to: '2026-12-28T14:00:01.000Z',
  })
})
