import { plainText } from '@/core/search'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { instructionsOf, type SettingsValues } from './settingsValues'

/** Finds accounts in a text: e-mails, TRON addresses, phone numbers and bank accounts. */
const ACCOUNT = /[^\s:;,]+@[^\s:;,]+|\bT\w{33}\b|\d(?:[ .-]?\d){6,}/g

/** An account in one form, as people write it in many. A phone number keeps its last ten digits. */
const bare = (account: string) => account.replaceAll(/[ .-]/g, '').toLowerCase().slice(-10)

/** The texts from which the agent answers customers. The owner types the store's data there once more. */
const agentTextsIn = ({ publicInfo, agentPrompt }: SettingsValues) =>
  `${publicInfo}\n${agentPrompt}`

const accountsIn = (text: string) => text.match(ACCOUNT) ?? []

export const accountsOf = (values: SettingsValues): string[] =>
  PAYMENT_METHODS.flatMap(({ id }) => accountsIn(values[instructionsOf(id)]))

/** Accounts that the agent still names, but the ways to pay no longer do. */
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

/** Whether the agent still names the store's old address. */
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
