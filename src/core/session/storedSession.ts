import { like, readKept } from '@/core/kept'
import { readStored, storedKeys, writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import { readOpenAccounts } from './account/savedAccounts'
import type { User, UserRecord, WalletBalance } from './user'

/** Ids are compared as text, whichever way the back end sends them. */
export const idOf = (user: { id?: WireId } | null) => String(user?.id ?? '')

/** The person whose session the storage holds, as the back end knew them last. */
export const storedUser = () => readKept('user', like<UserRecord>({}))

/** Whose session the storage holds, which all tabs share; null without one. */
export const storedUserId = (): string | null => (readStored('token') ? idOf(storedUser()) : null)

let ownId = storedUserId()

/** In whose name this tab acts; null for a visitor. */
export const tabUserId = () => ownId

/** False once another tab has signed in, out or over to somebody else. */
export const isOwnSession = () => storedUserId() === ownId

/** This tab's bearer; never that of somebody who signed in elsewhere. */
export const ownToken = () => (isOwnSession() ? readStored('token') : null)

export const hasSession = () => ownToken() !== null

/** Makes whatever the storage holds now this tab's own session. */
export function adoptStoredSession(): void {
  ownId = storedUserId()
}

/**
 * The next person on this device must not read where somebody lives, or who bought at a till. Nor does a
 * tour that was left halfway lie over their page.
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

export const DRAFTS = 'tq_draft_v1:'

/** What begins with `shop:` belongs to whoever works there, and not to one of them. */
export const draftKey = (name: string, owner = ownId) =>
  DRAFTS + (name.startsWith('shop:') ? name : `${owner}:${name}`)

/** Each buyer's cart lies under their id, a visitor's under "anon". */
export const CARTS = 'tq_global_store_cart_v1:'

/** Money whose arrival nobody has confirmed yet, and games that were won without a signal. */
export const OWED = 'awaited-purchases|unanswered:[^:]+|game-results:[^:]+|game-money|planet-towers'

/**
 * What only this device knows of its people waits for their return: a family's phone is signed out of many
 * times a day, while a purchase waits for its Fires, a question for a store's answer, and a won game for
 * signal; a till's order, for whichever colleague comes next. A visitor may be anybody.
 */
const LASTING = new RegExp(`:(?!null:)[^:]+:(${OWED}|sale:[^:]+|store-messages|ride-chats-seen)$`)

/**
 * Unsaved work lives as long as its account opens here without a password. That of an expired session
 * no longer does, but waits until somebody signs in: its owner finds it, for others it is gone.
 */
export function forgetDrafts(): void {
  const owners = ['shop', storedUserId(), ...readOpenAccounts().map(idOf)].filter(Boolean)
  for (const area of ['local', 'session'] as const) {
    for (const key of storedKeys(DRAFTS, area)) {
      if (LASTING.test(key)) continue
      if (!owners.some((id) => key.startsWith(`${DRAFTS}${id}:`))) writeStored(key, null, area)
    }
  }
}

export function storeSession(token: string | undefined, user: UserRecord): void {
  const isSamePerson = idOf(user) === storedUserId()
  if (!isSamePerson && storedUserId()) forgetAddressBook()
  // The user first: no other tab may ever find its own user beside somebody else's token.
  writeStored('user', user)
  if (token || !isSamePerson) writeStored('token', token || null)
  forgetDrafts()
}

/** Stores news of this tab's user; false, and nothing stored, when they came too late. */
export function storeOwnUser(user: User): boolean {
  if (idOf(user) !== ownId || !isOwnSession()) return false
  writeStored('user', user)
  return true
}

/** For the next start, which shows it until the back end has answered. */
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
