/*
 * Checks how open purchases are matched with wallet movements, and what the device remembers when
 * accounts change. The first three tests pass plain lists to stillAwaited and feed its result back
 * in, as later checks do. The last one goes through stubbed storage, where the order of signing in
 * and out matters.
 */
import { expect, test } from 'vitest'
import { anyRecord } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import {
  adoptStoredSession,
  clearStoredSession,
  forgetDrafts,
  storeSession,
} from '@/core/session/storedSession'
import { stubStorage } from '@/core/stubStorage'
import { awaitPurchase, readAwaited, stillAwaited } from './awaited'
import { noteSent, wasSent } from './sentHashes'

/**
 * Takes one digit only: a minute of 10 would give a text that isn't a valid time.
 */
const at = (minute: number) => `2026-05-04T10:0${minute}:00.000Z`
const asked = (id: string, amount: number, minute: number) => ({
  id,
  amount,
  created_at: at(minute),
})
const came = (type: string, amount: number, minute: number) => ({
  id: `${type}-${minute}`,
  type,
  amount,
  created_at: at(minute),
})

test('a purchase waits until its own Fires have come', () => {
  const awaited = [asked('first', 30, 1), asked('second', 30, 2), asked('other', 50, 3)]
  // Gives the purchases that are settled, as those missing from what stillAwaited leaves.
  const credited = (...movements: ReturnType<typeof came>[]) => {
    const left = stillAwaited(awaited, movements).map(({ id }) => id)
    return awaited.map(({ id }) => id).filter((id) => !left.includes(id))
  }
  // Neither counts: the first came at minute 0, before any purchase was made, and the second has
  // another type.
  expect(credited(came('fire_purchase', 30, 0), came('transfer_in', 30, 4))).toEqual([])
  // One credit settles one purchase, and the earlier in the list gets it.
  expect(credited(came('fire_purchase', 30, 5))).toEqual(['first'])
  // The sign doesn't matter, as amounts are compared without it: -30 settles a purchase of 30.
  expect(credited(came('fire_purchase', 50, 6), came('fire_purchase', -30, 5))).toEqual([
    'first',
    'other',
  ])
})

test('the Fires of one purchase count for no equal one, however often they are read', () => {
  const first = came('fire_purchase', 30, 5)
  // The second purchase is left with minute 5 as lookedUntil. It is then due from a millisecond
  // later, so the same credit can't settle it, but one at minute 6 can.
  const left = stillAwaited([asked('first', 30, 1), asked('second', 30, 2)], [first])
  expect(stillAwaited(left, [first])).toMatchObject([{ id: 'second' }])
  expect(stillAwaited(left, [came('fire_purchase', 30, 6), first])).toEqual([])
  // A missing time counts as 0. As NaN it would spoil lookedUntil, which JSON then stores as null,
  // and the old credit would count again after the round trip.
  const undated = { ...came('stake', -5, 0), created_at: null as unknown as string }
  const beside = stillAwaited([asked('first', 30, 1), asked('second', 30, 2)], [first, undated])
  const kept = JSON.parse(JSON.stringify(beside))
  expect(stillAwaited(kept, [first, undated])).toMatchObject([{ id: 'second' }])
  // Another tab began to read before they came, and finishes later.
  const late = stillAwaited(left, [came('stake', -5, 4)])
  // The late check saw movements up to minute 4 only, but lookedUntil never goes back from minute
  // 5.
  expect(stillAwaited(late, [first])).toMatchObject([{ id: 'second' }])
})

test('of two equal purchases, the one whose payment is named has come', () => {
  const [first, second] = [
    { ...asked('first', 30, 1), reference: '5001' },
    { ...asked('second', 30, 2), reference: '5002' },
  ]
  // The reference has to be a whole word of the description. By order alone, the first purchase
  // would have been settled.
  const credit = { ...came('fire_purchase', 30, 5), description: 'Pago en Bs, referencia 5002' }
  expect(stillAwaited([first, second], [credit])).toMatchObject([{ id: 'first' }])
})

test('on a shared phone, the buyer still sees their open purchase after somebody else was signed in', () => {
  stubStorage('localStorage', 'sessionStorage')
  const signIn = (id: string) => {
    storeSession(`token-${id}`, { id })
    adoptStoredSession()
  }
  signIn('maria')
  // The current time, because readAwaited drops purchases after two weeks and a fixed date would
  // run out.
  const created_at = new Date().toISOString()
  awaitPurchase({ id: 'first', status: 'pending', amount: '800.00', created_at })
  noteSent('0xab12')
  privateDraft('raffle-wizard', anyRecord).write({ title: 'Rifa' })
  clearStoredSession()
  forgetDrafts()
  signIn('jose')
  expect(readAwaited()).toEqual([])
  expect(wasSent('ab12'), 'what the clipboard still holds, as TRON reads it').toBe(true)
  signIn('maria')
  expect(readAwaited()).toMatchObject([{ id: 'first', amount: 800 }])
  // An ordinary draft is gone after signing out, unlike the awaited purchase.
  expect(privateDraft('raffle-wizard', anyRecord).read()).toBeNull()
})
