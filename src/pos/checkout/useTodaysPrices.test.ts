/*
 * Checks that paidNow, given an invoice that has been voided meanwhile, leaves the terms of its
 * correction as they were first read.
 */
import { expect, test } from 'vitest'
import type { Invoice } from '@/store/orders/orderRecords'
import { correctionOf } from '../sale/correction'
import { newSale } from '../sale/sale'
import { paidNow } from './useTodaysPrices'

test.each([
  ['a transfer that nobody has seen yet', 'pending', 'unpaid', 2500],
  ['what was sent beyond its total', 'confirmed', 'paid', 3000],
])(
  'voiding an invoice before its correction is charged changes nothing of %s',
  async (_, status, payment_status, bs) => {
    const invoice = {
      status,
      payment_status,
      items: [],
      total_usdt: 10,
      rates: { bs: 250, fires: 100 },
      payment_method: { source: 'storefront', bs_transfer: bs, bs },
    } as unknown as Invoice
    const correction = correctionOf(invoice, 7)
    const client = { fetchQuery: () => Promise.resolve({ ...invoice, status: 'void' }) as never }
    const now = await paidNow(client, 's', { ...newSale('POS-1'), correction })
    // For a void invoice paidNow returns only owed, fires and next. Laid over the terms, as the
    // sale does with them, they must alter nothing, so the amount paid keeps its first reading.
    expect({ ...correction.terms, ...now }).toEqual(correction.terms)
  },
)
