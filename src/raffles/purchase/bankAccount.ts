/*
 * Supplies the choices for a bank account form and fills the gaps in stored accounts.
 */
import { VENEZUELA_BANKS } from '@/core/money/banks'
import type { RaffleBankingInfo } from '../records'

export const BANK_OPTIONS = VENEZUELA_BANKS.map(({ code, fullName }) => ({
  value: code,
  label: `${code} - ${fullName}`,
}))

export const ACCOUNT_TYPE_OPTIONS = [
  { value: 'ahorro', label: 'Ahorro' },
  { value: 'corriente', label: 'Corriente' },
] as const

/**
 * wholeAccount lays the stored fields that aren't empty over these, so an account stored without a
 * type reads as "ahorro".
 */
export const NO_ACCOUNT: RaffleBankingInfo = {
  accountHolder: '',
  bankCode: '',
  bankName: '',
  accountNumber: '',
  accountType: 'ahorro',
  idNumber: '',
  phone: '',
}

/**
 * An unknown code gives an empty text, so callers needn't handle undefined.
 */
export const fullBankName = (code: string): string =>
  VENEZUELA_BANKS.find((bank) => bank.code === code)?.fullName ?? ''

/** An account with all its fields, also where the stored one lacks some. */
export const wholeAccount = (stored?: Partial<RaffleBankingInfo> | null): RaffleBankingInfo => ({
  ...NO_ACCOUNT,
  ...Object.fromEntries(Object.entries(stored ?? {}).filter(([, text]) => text)),
})
