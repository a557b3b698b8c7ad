import { like, readKept } from '@/core/kept'
import { readStored, storedKeys, writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import { readOpenAccounts } from './account/savedAccounts'
import { carryOverFormerNames, DRAFTS } from './formerNames'
import type { User, UserRecord, WalletBalance } from './user'

/** A user's id as text, however the back end sends it. */
export const idOf = (user: { id?: WireId } | null) => String(user?.id ?? '')

/** The user of the stored session, with the data that was last known. */
export const storedUser = () => readKept('user', like<UserRecord>({}))

/** The id of the stored session's user; null without a session. All tabs share it. */
export const storedUserId = (): string | null => (readStored('token') ? idOf(storedUser()) : null)

let ownId = storedUserId()

carryOverFormerNames()
// Another tab may run an earlier release, which writes drafts under former names. They are carried
// over only when the user comes to this tab: until then, the other one still has to find and delete
// them.
globalThis.document?.addEventListener?.('visibilitychange', carryOverFormerNames)

/** The id of the user for whom this tab acts; null for a visitor. */
export const tabUserId = () => ownId

/** False once another tab has signed in, signed out or changed the account. */
export const isOwnSession = () => storedUserId() === ownId

/** This tab's bearer; null if the stored one is another user's. */
export const ownToken = () => (isOwnSession() ? readStored('token') : null)

export const hasSession = () => ownToken() !== null

/** Makes the stored session this tab's own. */
export function adoptStoredSession(): void {
  ownId = storedUserId()
}

/**
 * Deletes addresses and a till's customers, which the device's next user must not read, and an
 * unfinished tour, which would lie over their page.
 */
function forgetAddressBook(): void {
  const keys = [
    ...storedKeys('tq_transport_'),
    'tq_store_delivery_recent_v1',
    'pos_recent_customers',
    'tq_tutorial_state',
  ]
  for (const key of keys) writeStored(key, null)
}

/** A draft belongs to one user; if its name begins with `shop:`, to all who work in the store. */
export const draftKey = (name: string, owner = ownId) =>
  DRAFTS + (name.startsWith('shop:') ? name : `${owner}:${name}`)

/** Each cart's key ends with its buyer's id, a visitor's with "anon". */
export const CARTS = 'tq_global_store_cart_v1:'

/**
 * A draft's name says what it outlasts. `kept:` is what its owner is owed, such as a won game's
 * result: it outlasts a sign-out and a page that goes on crashing. `left:` is what its owner goes
 * on with, such as a till's order: it outlasts a sign-out. A visitor's drafts outlast neither, as
 * the next visitor may be anybody.
 */
const OUTLASTS_SIGN_OUT = new RegExp(`^${DRAFTS}(?!null:)[^:]+:(kept|left):`)

/**
 * Deletes the drafts of accounts that no longer open here without a password. After an expired
 * session they stay until the next sign-in, which deletes them if it is somebody else's.
 */
export function forgetDrafts(): void {
  carryOverFormerNames()
  const owners = ['shop', storedUserId(), ...readOpenAccounts().map(idOf)].filter(Boolean)
  for (const area of ['local', 'session'] as const) {
    for (const key of storedKeys(DRAFTS, area)) {
      if (OUTLASTS_SIGN_OUT.test(key)) continue
      if (!owners.some((id) => key.startsWith(`${DRAFTS}${id}:`))) writeStored(key, null, area)
    }
  }
}

export function storeSession(token: string | undefined, user: UserRecord): void {
  const isSamePerson = idOf(user) === storedUserId()
  if (!isSamePerson && storedUserId()) forgetAddressBook()
  // The user is written first: no other tab may ever find its own user beside another one's token.
  writeStored('user', user)
  if (token || !isSamePerson) writeStored('token', token || null)
  forgetDrafts()
}

/** Stores new data of this tab's user; false if another user has signed in meanwhile. */
export function storeOwnUser(user: User): boolean {
  if (idOf(user) !== ownId || !isOwnSession()) return false
  writeStored('user', user)
  return true
}

/** Stores the balance for the next start, which shows it until the back end has answered. */
export function storeBalance({ fires_balance, coins_balance }: WalletBalance): void {
  const user = isOwnSession() ? storedUser() : null
  const isNews =
    String(user?.fires_balance) !== String(fires_balance) ||
    String(user?.coins_balance) !== String(coins_balance)
  if (user && isNews) writeStored('user', { ...user, fires_balance, coins_balance })
}

export function clearStoredSession(): void {
  writeStored('token', null)
  writeStored('user', null)
  forgetAddressBook()
}
