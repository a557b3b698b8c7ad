/*
 * Checks how a buyer gets their discount terms, through sellTo on a real counter and through
 * buyerNow, with only the HTTP layer replaced.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { appQueryClient } from '@/core/net/queryClient'
import { createCounter, newSale } from '../sale/sale'
import { buyerNow, sellTo } from './buyerNow'

/**
 * vi.mock is moved above the imports, so the function that its factory uses must be hoisted too.
 */
const get = vi.hoisted(() => vi.fn())
vi.mock('@/core/net/http', () => ({ http: { get }, apiPath: String.raw }))

const ANA = { id: 'ana', full_name: 'Ana Rivas', phone: '+584165550142' }
const register = { clients: [{ id: 7, user_id: 'ana', discount_percentage: 10, tier_id: 3 }] }
const terms = { discount_percentage: 10, tier_id: 3 }

// Both functions run on the shared query client here, so answers cached by one test must not reach
// the next.
beforeEach(() => appQueryClient.clear())

test("a customer's discount comes from the register where the search doesn't tell it", async () => {
  const counter = createCounter(newSale('POS-1'))
  get.mockResolvedValue(register)
  await sellTo('s', counter, ANA)
  expect(counter.sale()).toMatchObject({ customerName: 'Ana Rivas', selectedCustomer: terms })
  // Forgets the calls but keeps the prepared answer. A discount of null counts as told, unlike a
  // missing one.
  get.mockClear()
  await sellTo('s', counter, { ...ANA, discount_percentage: null })
  expect(get, 'one that tells it is enough').not.toHaveBeenCalled()
})

test("a customer keeps what is known of them when the register can't be read", async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  // Only the search answers; the register's request fails.
  get.mockImplementation((path: string) =>
    path.endsWith('/search') ? Promise.resolve([ANA]) : Promise.reject(new Error('403')),
  )
  expect(await buyerNow(appQueryClient, 's', ANA)).toEqual(ANA)
  expect(await buyerNow(appQueryClient, 's', { ...ANA, ...terms })).toMatchObject(terms)
})
