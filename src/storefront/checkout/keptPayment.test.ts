/*
 * Checks that a kept payment or delivery place stops counting once its store has a later order.
 * Stubbed storage and a clock moved by hand stand in for two tabs, so the timestamps decide which
 * state is stale.
 */
import { expect, test, vi } from 'vitest'
import { stubStorage } from '@/core/stubStorage'
import type { CartLine } from '@/store/orders/cartRecords'
import { type Begun, keepPayment, keptPayment } from './keptPayment'
import { endPayment, paymentDraft } from './paymentDraft'
import { placeAt, placesFrom } from './places'

stubStorage('localStorage', 'sessionStorage')
vi.stubGlobal('window', {})

test('a payment ends with its order, also if another tab has placed that', () => {
  vi.useFakeTimers({ now: 1_000_000 })
  const begin = () => {
    const data = { transferReference: '0042' }
    const now = Date.now()
    const begun = { isOpen: true, data, held: { since: now }, askedAt: now }
    keepPayment('s1', begun as unknown as Begun)
    vi.advanceTimersByTime(1000)
  }
  const line = { store_id: 's1', added_at: new Date().toISOString() } as CartLine
  const kept = () => keptPayment('s1', [line])?.data.transferReference
  begin()
  expect(kept()).toBe('0042')
  // Added at 1,001,000, after the payment's askedAt of 1,000,000: the entered data survives, but
  // the payment no longer opens by itself.
  const other = { ...line, added_at: new Date().toISOString() }
  expect(keptPayment('s1', [other]), 'sold out, and paid already').toMatchObject({
    isOpen: false,
    data: { transferReference: '0042' },
  })

  // Written back after the order, as by a tab that missed it. The order's 1,001,000 is later than
  // askedAt, so the draft is ignored.
  const ofThisTab = paymentDraft('s1').read()
  endPayment('s1', null)
  paymentDraft('s1').write(ofThisTab)
  expect(kept()).toBeUndefined()
  vi.advanceTimersByTime(1000)
  begin()
  expect(kept()).toBe('0042')
})

test("an address that one tab still holds isn't used after another tab has ordered there", () => {
  vi.useFakeTimers({ now: 2_000_000 })
  const home = { ...placeAt('Torre 4, Caracas'), since: Date.now() }
  const places = { last: home, own: { s2: home } }
  expect(placesFrom(places)).toEqual(places)
  vi.advanceTimersByTime(1000)
  endPayment('s2', null)
  // The address remains as a suggestion, while the store's own entry is dropped.
  expect(placesFrom(places)).toEqual({ last: { ...home, wanted: false }, own: {} })
})
