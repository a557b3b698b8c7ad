/*
 * Checks the conversions, errors, addresses and hash detection of a purchase without rendering
 * anything. Each case lays a few changes over EMPTY_PURCHASE, so the tests also rely on its
 * defaults: payment in bolívares, with the amount typed in Fires.
 */
import { expect, test } from 'vitest'
import type { FiatConfig } from '@/core/money/fiat'
import { EMPTY_PURCHASE } from '../begunPurchase'
import type { UsdtNetwork } from '../records'
import {
  changeInput,
  conversionHint,
  detectTxHash,
  purchaseBody,
  purchaseErrors,
  type PurchaseForm,
  receivingAddress,
} from './purchase'

/**
 * 40 Bs and 100 Fires both stand for one dollar, so a Fire costs 0.40 Bs.
 */
const FIAT = { operationalRate: { rate: '40' }, config: { fires_per_usdt: 100 } }
const form = (changes: Partial<PurchaseForm>): PurchaseForm => ({ ...EMPTY_PURCHASE, ...changes })

test('bolívares and Fires convert back and forth at the rate of the day', () => {
  // 1000 Bs / 40 = 25 dollars, and 25 × 100 = 2500 Fires.
  const inBs = form({ input: 'bs', bs_amount: '1000', bank_reference: '0042' })
  expect(conversionHint(inBs, FIAT)).toBe(
    'Recibirás aproximadamente 2.500,00 🔥 (tasa: 40,00 Bs/USD)',
  )
  expect(purchaseBody(inBs, FIAT)).toEqual({
    payment_method: 'bs',
    amount: '2500',
    bank_reference: '0042',
  })
  // The result also has pricedBy set to undefined, which toEqual ignores.
  expect(changeInput(inBs, 'fires', FIAT)).toEqual({ input: 'fires', amount: '2500' })

  // 250 Fires / 100 × 40 = 100 Bs.
  const inFires = form({ amount: '250' })
  expect(conversionHint(inFires, FIAT)).toBe('Deposita: 100,00 Bs (1🔥 = 0,40 Bs)')
  expect(changeInput(inFires, 'bs', FIAT)).toEqual({ input: 'bs', bs_amount: '100.00' })
})

test('an amount in bolívares asks for Fires only if there is a rate', () => {
  // The 250 left over from typing in Fires must not count while the input is in bolívares.
  const emptied = form({ input: 'bs', amount: '250', bs_amount: '' })
  expect(purchaseErrors(emptied, FIAT).amount).toBe('Cantidad requerida')
  // Here an amount is given, so the missing rate is the error, not a missing amount.
  const withoutRate = form({ input: 'bs', bs_amount: '1000' })
  expect(purchaseErrors(withoutRate, { config: null }).amount).toContain('No hay una tasa')
  expect(conversionHint(withoutRate, undefined)).toContain('tasa TarvoQOR vigente')
})

const TRON = 'TXyz1234567890abcdefghijkLMNOPQRst'
/**
 * "0x" and 40 hex digits in mixed case, as the check of the address ignores case. The TRON sample
 * only has to differ from this shape.
 */
const BSC = '0xAbCdEf0123456789aBcDeF0123456789abcdef01'

test.each<[string, UsdtNetwork, FiatConfig, string | null]>([
  ['TRON with its own wallet', 'usdt_tron', { usdt_official_wallet: TRON }, TRON],
  ['TRON with the default wallet', 'usdt_tron', {}, 'TDefault'],
  ['TRON beside a BSC wallet', 'usdt_tron', { usdt_official_wallet: BSC }, 'TDefault'],
  ['BSC with its own wallet', 'usdt_bsc', { usdt_wallet_bsc: BSC }, BSC],
  ['BSC with an official BSC wallet', 'usdt_bsc', { usdt_official_wallet: BSC }, BSC],
  ['BSC with a TRON wallet only', 'usdt_bsc', { usdt_official_wallet: TRON }, null],
  ['BSC with a TRON wallet as its own', 'usdt_bsc', { usdt_wallet_bsc: TRON }, null],
])('%s', (_case, network, config, address) => {
  // The default is passed in, so the result doesn't depend on the one in the settings. It stands
  // in for TRON only: BSC gets null instead.
  expect(receivingAddress(network, { config }, 'TDefault')).toBe(address)
})

test('a hash is found in a copied text, without "0x" for TRON', () => {
  // 4 characters × 16 = 64 hex digits, the length of a hash. Without "0x" they are no hash for
  // BSC.
  const digits = 'Ab12'.repeat(16)
  expect(detectTxHash(`Tx: 0x${digits}.`, 'usdt_bsc')).toBe(`0x${digits}`)
  expect(detectTxHash(`Tx: 0x${digits}.`, 'usdt_tron')).toBe(digits)
  expect(detectTxHash(digits, 'usdt_bsc')).toBeNull()
  expect(detectTxHash('una nota cualquiera', 'usdt_tron')).toBeNull()
})
