/*
 * Checks when a pending withdrawal would be paid to a destination other than the payout data now
 * being saved. Each row gives a withdrawal, the data before the save and the changes, and
 * `goesElsewhere` must return the last value.
 */
import { expect, test } from 'vitest'
import { goesElsewhere } from './goesElsewhere'

const SAVED = {
  payout_cedula: 'V18452310',
  payout_phone: '+584145550101',
  payout_bank_code: '0105',
  payout_bank_name: 'Mercantil',
  payout_bank_account: '',
  payout_usdt_tron: '',
}
/**
 * Stands for a user with no payout data yet, so the withdrawal's details were typed by hand.
 */
const NONE = { ...SAVED, payout_cedula: '', payout_phone: '', payout_bank_code: '' }
/**
 * The phone is spelled differently from `SAVED` on purpose: 0414-5550101 and +584145550101 must
 * count as the same number.
 */
const BY_BANK = {
  fires_amount: 500,
  created_at: '',
  status: 'pending',
  payout_method: 'bs',
  bank_code: '0105',
  phone: '0414-5550101',
} as const
const BY_CHAIN = { ...BY_BANK, payout_method: 'usdt_tron', wallet_address: 'Told' } as const

test.each([
  ['another bank', BY_BANK, SAVED, { payout_bank_code: '0134' }, true],
  ['another account there', BY_BANK, { ...SAVED, payout_bank_account: '1' }, {}, true],
  ['what was typed for it, saved at last', BY_BANK, NONE, {}, false],
  ['a typing error in it, found while saving', { ...BY_BANK, phone: '0414' }, NONE, {}, true],
  ['its own bank, put back', BY_BANK, { ...SAVED, payout_bank_code: '0134' }, {}, false],
  ['an address for USDT', BY_BANK, SAVED, { payout_usdt_tron: 'Tnew' }, false],
  ['another address', BY_CHAIN, { ...SAVED, payout_usdt_tron: 'Told' }, {}, true],
  ['its own address', BY_CHAIN, SAVED, { payout_usdt_tron: 'Told' }, false],
  ['one that is paid', { ...BY_BANK, status: 'approved' }, SAVED, { payout_phone: '1' }, false],
])('%s', (_, redeem, before, changes, isElsewhere) => {
  // `now` is built from `SAVED` and not from `before`. In "its own bank, put back" it therefore
  // goes from 0134 to 0105, the withdrawal's own bank, and the result is false.
  expect(goesElsewhere(redeem, { before, now: { ...SAVED, ...changes } })).toBe(isElsewhere)
})
