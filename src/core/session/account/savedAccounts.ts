import { rowsOf, or, readKept, record, asText } from '@/core/kept'
import { writeStored } from '@/core/storage'
import { sameId, type WireId } from '@/core/wire'
import { opensBySms, type User } from '../user'

const KEY = 'tq_accounts'
const MOST = 5

/** An account that has signed in on this device, and can be switched to. */
export interface SavedAccount {
  id: string
  username: string
  display_name: string
  avatar_url: string | null
  /** Its login needs the phone in place of the name. */
  isBySms?: boolean
  /** Absent once its session has ended: the account must sign in again. */
  token?: string
  addedAt: string
}

export const savedAccount = record<SavedAccount>({
  id: asText,
  username: asText,
  display_name: or(asText, ''),
  avatar_url: or(asText, null),
  addedAt: or(asText, ''),
})

export const readSavedAccounts = (): SavedAccount[] => readKept(KEY, rowsOf(savedAccount)) ?? []

/** The accounts that open without a password, to anybody who holds the device. */
export const readOpenAccounts = () => readSavedAccounts().filter(({ token }) => token)

export function saveAccount(user: User, token: string): void {
  if (!user.id || !token) return
  const account: SavedAccount = {
    id: user.id,
    username: user.username,
    display_name: user.display_name || user.username,
    avatar_url: user.avatar_url ?? null,
    isBySms: opensBySms(user),
    token,
    addedAt: new Date().toISOString(),
  }
  const accounts = readSavedAccounts()
  const known = accounts.findIndex(({ id }) => id === user.id)
  if (known >= 0) accounts[known] = account
  else accounts.push(account)
  const kept =
    accounts.length > MOST
      ? accounts.toSorted((a, b) => a.addedAt.localeCompare(b.addedAt)).slice(-MOST)
      : accounts
  writeStored(KEY, kept)
}

/** Ends an account's session on this device. It stays in the list, but needs its password again. */
export function forgetToken(id: WireId | null): void {
  writeStored(
    KEY,
    readSavedAccounts().map((account) =>
      sameId(account.id, id) ? { ...account, token: undefined } : account,
    ),
  )
}

export function forgetAccount(id: string): void {
  writeStored(
    KEY,
    readSavedAccounts().filter((account) => account.id !== id),
  )
}
