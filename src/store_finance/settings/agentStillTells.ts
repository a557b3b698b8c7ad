import { plainText } from '@/core/search'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { instructionsOf, type SettingsValues } from './settingsValues'

/** An e-mail, an address on the TRON chain, a phone or a number at a bank. */
const ACCOUNT = /[^\s:;,]+@[^\s:;,]+|\bT\w{33}\b|\d(?:[ .-]?\d){6,}/g

/** People write one account in many ways: a phone's last ten digits stay. */
const bare = (account: string) => account.replaceAll(/[ .-]/g, '').toLowerCase().slice(-10)

/** What a store's agent answers customers with: its owner types the facts there once more. */
const agentTextsIn = ({ publicInfo, agentPrompt }: SettingsValues) =>
  `${publicInfo}\n${agentPrompt}`

const accountsIn = (text: string) => text.match(ACCOUNT) ?? []

export const accountsOf = (values: SettingsValues): string[] =>
  PAYMENT_METHODS.flatMap(({ id }) => accountsIn(values[instructionsOf(id)]))

/** Accounts that the methods of payment no longer name, and the agent does. */
export function leftAccounts(
  before: readonly string[],
  now: SettingsValues,
  text = agentTextsIn(now),
): string[] {
  const paid = new Set(accountsOf(now).map(bare))
  const told = new Set(accountsIn(text).map(bare))
  return [...new Set(before)].filter((one) => told.has(bare(one)) && !paid.has(bare(one)))
}

const SHORTEST_STREET = 8

/** Whether the agent still sends customers to where the store was. */
export function leftAddress(
  before: string,
  now: SettingsValues,
  text = agentTextsIn(now),
): boolean {
  const [street = ''] = plainText(before)
    .trim()
    .split(/[,;\n]/)
  return (
    street.length >= SHORTEST_STREET &&
    !plainText(now.address).includes(street) &&
    plainText(text).includes(street)
  )
}
